/*
 * Turns a paper size into its name in the reader's language, with the measures filled in.
 */
import { isolate } from '#core/l10n/isolate.ts';
import { type Text, type Translate, text } from '#core/l10n/text.ts';
import { type DocumentSize, paperSizes } from '#documents/paper-sizes.ts';
import { type DocumentPrintSettings, labelSides } from '#documents/print-settings.ts';

const roll = text('Ticket {size} mm', '{size} mm receipt roll', 'وصل حراري {size} مم');
const label = text('Étiquette {size} mm', '{size} mm label', 'ملصق {size} مم');
const customLabel = text('Personnalisée {size} mm', 'Custom {size} mm', 'مخصص {size} مم');
const labelRoll = text('Rouleau {size} mm', '{size} mm roll', 'شريط {size} مم');

/**
 * Sizes with a wording of their own. Other labels fall back to `label`.
 */
const kinds: Partial<Record<DocumentSize, Text>> = { custom: customLabel, '62x38': labelRoll };

/** The name of a size: `Étiquette 40 × 30 mm`. For a custom size, the measures are in the settings. */
export function sizeLabel(
  t: Translate,
  size: DocumentSize,
  settings: Pick<DocumentPrintSettings, 'widthMm' | 'heightMm'>,
): string {
  const { layout } = paperSizes[size];
  // Taken from `labelSides` rather than from the key, since `custom` has no measures in its name.
  const { width, height } = labelSides(size, settings);
  if (layout === 'page') return size.toUpperCase();
  if (layout === 'thermal') return t(roll, { size: width });
  // The roll is named by its width alone. Other labels give both: sides of 50 and 25 become `50 ×
  // 25 mm label` in English.
  const sides = size === '62x38' ? [width] : [width, height];
  return t(kinds[size] ?? label, { size: isolate(sides.join(' × ')) });
}
