/*
 * Checks how stored settings and the choices for one print become the final print settings. The
 * first test fixes the full set of defaults. The table then varies a few inputs per row and
 * compares only the fields named in that row.
 */
import { expect, it } from 'vitest';
import { resolveDocumentPrintSettings } from './print-settings.ts';

// toEqual treats a missing key like undefined, so it does not tell the two apart for the texts. A
// part_label would start at 40 by 30 instead of 50 by 25.
it('prints by its own standards until the shop has settings', () => {
  expect(resolveDocumentPrintSettings({}, 'intake_receipt')).toEqual({
    size: '80mm',
    language: 'fr',
    bilingual: false,
    showLogo: true,
    footerText: undefined,
    conditionsText: undefined,
    hidePartsDetail: false,
    hiddenFields: new Set(),
    arabicDigits: false,
    maskCustomerPhone: true,
    widthMm: 50,
    heightMm: 25,
  });
});

const footer = { fr: 'Merci', ar: 'شكرا' };

// A row holds its name, the document type, the stored settings, the choices and the expected
// fields. The label rows reach both ends of the range from 25 to 100: 12 becomes 25, and 140
// becomes 100.
it.each([
  ['a size that the document has', 'intake_receipt', { 'receipt.size': 'a5' }, {}, { size: 'a5' }],
  ['a size that it does not have', 'intake_receipt', { 'receipt.size': 'a6' }, {}, { size: '80mm' }],
  ['a size that is not on offer', 'quote', { 'quote.size': 'a5' }, { sizes: ['a4', '80mm'] }, { size: 'a4' }],
  ['the settings of the invoice', 'delivery_note', { 'invoice.size': '80mm' }, {}, { size: '80mm' }],
  ['two languages', 'quote', { locale: 'bilingual_fr_ar' }, {}, { language: 'fr', bilingual: true }],
  ['the choice of a dialog', 'quote', { 'quote.language': 'ar' }, { language: 'fr_ar' }, { bilingual: true }],
  ['an unknown language', 'quote', { 'quote.language': 'de', locale: 'ar' }, {}, { language: 'fr' }],
  ['words by language', 'quote', { 'quote.footer_text': footer }, { language: 'ar' }, { footerText: 'شكرا' }],
  [
    'words without one',
    'quote',
    { 'quote.footer_text': footer },
    { language: 'en' },
    { footerText: 'Merci' },
  ],
  [
    'Arabic words on a paper in two languages',
    'quote',
    { 'quote.conditions_text': { ar: footer.ar } },
    { language: 'fr_ar' },
    { conditionsText: 'شكرا' },
  ],
  ['blank words', 'quote', { 'quote.conditions_text': ' ' }, {}, { conditionsText: undefined }],
  ['a small label', 'part_label', { 'part_label.width_mm': 12 }, {}, { widthMm: 25, heightMm: 30 }],
  ['a large label', 'item_label', { 'label.height_mm': 140 }, {}, { widthMm: 50, heightMm: 100 }],
  [
    'fields',
    'intake_receipt',
    { 'receipt.fields': { customer_phone_full: true, shop_legal_ids: false } },
    {},
    { maskCustomerPhone: false, hiddenFields: new Set(['shop_legal_ids']) },
  ],
] as const)('reads %s', (_, type, stored, choices, expected) => {
  // The keys in the table lack the prefix that the settings are looked up by. Without it, the
  // stored values would not be found.
  const settings = Object.fromEntries(
    Object.entries(stored).map(([key, value]) => [`documents.${key}`, value]),
  );
  expect(resolveDocumentPrintSettings(settings, type, choices)).toMatchObject(expected);
});
