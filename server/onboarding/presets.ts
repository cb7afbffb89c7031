import { type Text, text } from '#core/l10n/text.ts';
import { categories, problems, usualWarrantyDays } from '../sample/year/catalogue.ts';

/** A kind of device that new shops can choose to repair. */
interface Preset {
  readonly name: Text;
  readonly icon: string;
}

/** The kinds of devices by key, in the order in which they are offered. */
export const presets: Readonly<Record<string, Preset>> = {
  ...categories,
  watch: { name: text('Montre connectée', 'Smartwatch', 'ساعة ذكية'), icon: 'watch' },
  tv: { name: text('Télévision', 'Television', 'تلفاز'), icon: 'tv' },
};

const ofOthers: Readonly<Record<string, readonly Text[]>> = {
  watch: [
    text('Écran cassé', 'Broken screen', 'شاشة مكسورة'),
    text('Batterie faible', 'Weak battery', 'بطارية ضعيفة'),
    text('Ne charge plus', 'Does not charge', 'لا يشحن'),
    text("Tombé dans l'eau", 'Fell into water', 'سقط في الماء'),
  ],
  tv: [
    text("Ne s'allume plus", 'Does not switch on', 'لا يشتغل'),
    text("Pas d'image", 'No picture', 'لا توجد صورة'),
    text('Pas de son', 'No sound', 'لا يوجد صوت'),
    text("Lignes sur l'écran", 'Lines on the screen', 'خطوط على الشاشة'),
  ],
};

/** The common faults of a kind of device. */
export function problemsOf(preset: string): readonly Text[] {
  const known = problems.filter(({ of }) => (of as readonly string[]).includes(preset));
  return ofOthers[preset] ?? known.map(({ label }) => label);
}

/** The category row of a preset. */
export function categoryValues(key: string) {
  const { name, icon } = presets[key]!;
  return {
    name: name.fr,
    nameI18n: JSON.stringify(name),
    icon,
    presetKey: key,
    defaultWarrantyDays: usualWarrantyDays,
  };
}
