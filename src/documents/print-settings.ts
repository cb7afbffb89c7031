import type { DocumentType } from '#core/codes/printing.ts';
import { isJsonObject } from '#core/data/json.ts';
import { objectOf, textOf } from '#core/data/json-values.ts';
import { type Language, languages } from '#core/l10n/text.ts';
import { arabicDigitsSetting } from '#core/shop/format-settings.ts';
import { setting, type TenantSettings } from '#core/shop/tenant-settings.ts';
import { documentKinds } from './document-kinds.ts';
import { type DocumentSize, isDocumentSize, paperSizes } from './paper-sizes.ts';

/** The language of documents without a language setting of their own. */
export const documentLocaleSetting = setting('documents.locale', textOf);

export interface DocumentPrintSettings {
  readonly size: DocumentSize;
  /** French for documents in two languages. */
  readonly language: Language;
  /** In French and Arabic. */
  readonly bilingual: boolean;
  readonly showLogo: boolean;
  readonly footerText: string | undefined;
  readonly conditionsText: string | undefined;
  /** Leaves parts and labour out, and only shows the price of each repair. */
  readonly hidePartsDetail: boolean;
  /** The fields that the shop hides on this document. */
  readonly hiddenFields: ReadonlySet<string>;
  readonly arabicDigits: boolean;
  readonly maskCustomerPhone: boolean;
  /** The size of a `custom` label in millimetres. */
  readonly widthMm: number;
  readonly heightMm: number;
}

/** The languages that can be chosen for a document. */
export type DocumentLanguage = Language | 'fr_ar';

interface Choices {
  /** The sizes to choose from. By default, all sizes of this document. */
  sizes?: readonly DocumentSize[];
  language?: DocumentLanguage | undefined;
}

/**
 * Reads from the shop's settings how a document is printed. Missing or invalid settings get their default.
 *
 *     resolveDocumentPrintSettings(useWatch(tenantSettingsProvider), 'intake_receipt', { language: 'fr_ar' })
 */
export function resolveDocumentPrintSettings(
  settings: TenantSettings,
  type: DocumentType,
  { sizes = documentKinds[type].sizes, language: chosen }: Choices = {},
): DocumentPrintSettings {
  const stored = (name: string) => settings[`documents.${documentKinds[type].section}.${name}`];
  const size = stored('size');
  const [standard] = sizes;
  if (!standard) throw new Error(`${type} has no size to print at`);
  const code =
    languageCode(chosen) ?? textOf(stored('language')) ?? documentLocaleSetting.of(settings) ?? 'fr';
  const bilingual = code === bilingualCode;
  const language = languages.find((known) => !bilingual && known === code) ?? 'fr';
  const readBy = bilingual ? (['fr', 'ar'] as const) : ([language, 'fr'] as const);
  const fields = stored('fields');
  const switches = objectOf(fields);
  const [width, height] = type === 'part_label' ? [40, 30] : [50, 25];
  return {
    size: isDocumentSize(size) && sizes.includes(size) ? size : standard,
    language,
    bilingual,
    showLogo: stored('show_logo') !== false,
    footerText: wordsIn(readBy, stored('footer_text')),
    conditionsText: wordsIn(readBy, stored('conditions_text')),
    hidePartsDetail: stored('hide_parts_detail') === true,
    hiddenFields: new Set(Object.keys(switches).filter((field) => switches[field] === false)),
    arabicDigits: arabicDigitsSetting.of(settings),
    maskCustomerPhone: switches.customer_phone_full !== true,
    widthMm: sideOfLabel(stored('width_mm'), width),
    heightMm: sideOfLabel(stored('height_mm'), height),
  };
}

/** The size of a label in millimetres. */
export function labelSides(
  size: DocumentSize,
  { widthMm, heightMm }: Pick<DocumentPrintSettings, 'widthMm' | 'heightMm'>,
): { width: number; height: number } {
  if (size === 'custom') return { width: widthMm, height: heightMm };
  const { width, height = 0 } = paperSizes[size];
  return { width, height };
}

const bilingualCode = 'bilingual_fr_ar';

function languageCode(chosen: DocumentLanguage | undefined): string | undefined {
  return chosen === 'fr_ar' ? bilingualCode : chosen;
}

/** The shop can write one text for all languages, or one for each. */
function wordsIn([first, second]: readonly [Language, Language], value: unknown): string | undefined {
  const words = isJsonObject(value) ? (value[first] ?? value[second]) : value;
  return textOf(words)?.trim() ? textOf(words) : undefined;
}

function sideOfLabel(value: unknown, standard: number): number {
  return typeof value === 'number' ? Math.min(Math.max(value, 25), 100) : standard;
}
