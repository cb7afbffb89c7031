/*
 * Builds the content for trying out a printer: a document made of blocks for rolls and sheets, and
 * a batch with one label. The document only states its size and blocks, while the label places
 * each element by coordinates computed from its width and height. Both show the same Arabic text
 * and the same code, and both depend only on their arguments and the constants here.
 */
import { type Language, type Text, text, textIn } from '#core/l10n/text.ts';
import * as words from '#core/l10n/words.ts';
import { defaultZone } from '#core/time/zone.ts';
import { docCode, docDivider, docRow, docTable, docText } from '#documents/blocks.ts';
import type { LabelBatch, PrintDocument } from '#documents/document.ts';
import { documentTexts } from '#documents/document-texts.ts';
import type { PrintLabel } from '#documents/label.ts';
import { paperSizes } from '#documents/paper-sizes.ts';
import { naturalSize, type PrinterProfile } from '#printing/printers/printer-profile.ts';
import { printer } from '../texts.ts';

const texts = {
  title: text('PAGE DE TEST', 'TEST PAGE', 'صفحة اختبار'),
  printer,
  date: words.date,
  ruler: text("Règle d'alignement", 'Alignment ruler', 'مسطرة المحاذاة'),
  characters: text('Caractères', 'Characters', 'الحروف'),
  barcodes: text('Codes-barres', 'Barcodes', 'الرموز الشريطية'),
  ready: text(
    "Si tout est lisible, l'imprimante est prête.",
    'If everything is readable, the printer is ready.',
    'إذا كان كل شيء مقروءًا، فالطابعة جاهزة.',
  ),
};

/**
 * Accented letters and symbols go beyond ASCII, so a wrong character set shows on paper.
 */
const latinSample = 'àâçéèêëîïôùûü ÀÇÉÈ € ° · 0123456789';
const arabicSample = 'اختبار الطباعة ٠١٢٣٤٥٦٧٨٩';
const codeSample = 'MNT-000123-1';
const addressSample = 'https://tolvanix.example/MNT-000123-1';

/** A page that shows what a printer can do: all fonts, codes, and the full width of the paper. */
export function testPageDocument(printer: PrinterProfile, language: Language, now: number): PrintDocument {
  // The date is shown in defaultZone, whatever zone the device is set to.
  const t = documentTexts({ language, bilingual: false, arabicDigits: false, zone: defaultZone });
  const heading = (title: Text) => docText(t.join(title), { style: 'small' });
  return {
    type: 'test_page',
    size: naturalSize(printer) ?? 'a4',
    language,
    bilingual: false,
    reference: t.join(texts.title),
    duplicateMark: undefined,
    blocks: [
      docText(t.join(texts.title), { style: 'title', align: 'center' }),
      docDivider(),
      docRow(t.join(texts.printer), printer.name, { valueLtr: true }),
      docRow(t.join(texts.date), t.dateTime(now), { valueLtr: true }),
      docDivider(),
      heading(texts.ruler),
      docTable({ header: Array(8).fill('|'), weights: Array(8).fill(1), endAligned: [7], rows: [] }),
      heading(texts.characters),
      docText(latinSample, { ltr: true }),
      docText(arabicSample, { style: 'bold' }),
      docDivider(),
      heading(texts.barcodes),
      docCode(codeSample, { qrData: addressSample }),
      docDivider(),
      docText(t.join(texts.ready), { style: 'small', align: 'center' }),
    ],
  };
}

export function testLabels({ name, labelSize = '50x25' }: PrinterProfile, language: Language): LabelBatch {
  // A paper size may have no height. With 0, the barcode would have no height either, so labelSize
  // has to be a size with a fixed one.
  const { width, height = 0 } = paperSizes[labelSize];
  // For a height of 25, the Arabic line is at 5.5, the name at 9 and the barcode at 12. The
  // barcode is 8 high and ends at 20, inside the label.
  const second = 0.22 * height;
  // Shared by the three text lines, which spread it first so that their own values win. It leaves
  // 2 free on each side: a width of 50 gives 46. The Arabic line is anchored right, at 48, and
  // covers the same span.
  const line = { kind: 'text', bold: false, anchor: 'left', x: 2, width: width - 4 } as const;
  const label: PrintLabel = {
    width,
    height,
    elements: [
      { ...line, text: textIn(language)(texts.title), y: 1.5, size: 3, bold: true },
      { ...line, text: arabicSample, x: width - 2, y: second, size: 3, anchor: 'right' },
      { ...line, text: name, y: second + 3.5, size: 2.3 },
      { kind: 'barcode', data: codeSample, x: 2, y: second + 6.5, width: width - 4, height: 0.32 * height },
    ],
  };
  return { labels: [label], reference: 'test-label' };
}
