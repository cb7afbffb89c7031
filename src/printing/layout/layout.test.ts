/*
 * Lays out whole documents for tickets and pages and checks the resulting marks: that texts stay
 * within the sides and do not overlap, that codes can be scanned, and that page breaks keep
 * together what belongs together. `textsIn` and `wordsOf` reduce marks to plain words for most
 * comparisons, and `expectInOrder` holds the geometric checks. Text is measured with
 * `measureWithoutCanvas`, and the picture map is empty throughout. The last test checks
 * `breakLines` on its own.
 */
import { describe, expect, it } from 'vitest';
import { withoutMarks } from '#core/l10n/isolate.ts';
import { text } from '#core/l10n/text.ts';
import { defaultZone } from '#core/time/zone.ts';
import { docCode, docLogo, docText } from '#documents/blocks.ts';
import { buildDocument } from '#documents/cases/build-document.ts';
import type { PrintDocument } from '#documents/document.ts';
import { documentTexts } from '#documents/document-texts.ts';
import { resolveDocumentPrintSettings } from '#documents/print-settings.ts';
import { delivered, phone } from '#documents/testing/some-repair.ts';
import { serial } from '#documents/texts.ts';
import { layOutPages } from '../pdf/document-pages.ts';
import { pdfPageFormatFor } from '../pdf/page-format.ts';
import { measureWithoutCanvas } from '../testing/measure-without-canvas.ts';
import { printedCodes, readBars } from '../testing/read-bars.ts';
import { longHeader, someDocument } from '../testing/some-document.ts';
import { layOutTicket } from '../ticket/draw-ticket.ts';
import { ticketWidths } from '../ticket/ticket-sheet.ts';
import { breakLines } from './break-lines.ts';
import type { Mark, TextMark } from './marks.ts';

const languages = [
  ['French', { language: 'fr' }],
  ['Arabic', { language: 'ar' }],
  ['both', { language: 'fr', bilingual: true }],
] as const;

describe.each(languages)('a long document in %s', (_, language) => {
  it.each(['80mm', '58mm'] as const)('has all its text on a ticket of %s', (size) => {
    const document = someDocument({ ...language, size });
    const ticket = layOutTicket(document, size, new Map(), measureWithoutCanvas);
    // A ticket is checked against its full width, while pages below are checked within their
    // margins.
    expectInOrder(ticket.marks, 0, ticketWidths[size]);
  });

  it.each(['a4', 'a5', 'a6', '80mm'] as const)('has all its text on pages of %s', (size) => {
    const { width, height, margin } = pdfPageFormatFor({ size });
    const pages = layOutPages(someDocument({ ...language, size }), new Map(), measureWithoutCanvas);
    for (const page of pages) {
      expectInOrder(page.marks, margin, width - margin);
      // The height of the format and that of the page can differ, so the baseline must lie above
      // the smaller one.
      for (const text of textsIn(page.marks)) expect(text.y).toBeLessThan(Math.min(height, page.height));
    }
  });
});

it.each(['80mm', '58mm'] as const)('has codes on a page of %s that can be scanned', async (size) => {
  // The longer reference needs more modules, so it tests the barcode where space is tightest.
  for (const reference of ['MNT-000123', 'MNT-00-000123-R1']) {
    const blocks = [docCode(reference, { qrData: 'https://suivi.example/t/4Zx9Kq72mWc81LpT' })];
    const document = { ...someDocument({ language: 'ar', size }), blocks };
    const [page] = layOutPages(document, new Map(), measureWithoutCanvas);
    // 80 mm at 203 dots to the inch are 639.4 dots, so a picture of 640 holds either width.
    const codes = await readBars(printedCodes(page!.marks, 203), 640, 640);
    expect(codes).toEqual([reference, 'https://suivi.example/t/4Zx9Kq72mWc81LpT']);
  }
});

const textsIn = (marks: readonly Mark[]) => marks.filter((mark) => mark.kind === 'text');
const wordsOf = ({ runs }: TextMark) => runs.map(({ text }) => text).join('');

/** Checks that nothing is cut off at the sides, and that no texts overlap. */
function expectInOrder(marks: readonly Mark[], left: number, right: number): void {
  const texts = textsIn(marks);
  // Without this, a layout that lost its texts would pass, as the loop would have nothing to
  // check.
  expect(texts.length).toBeGreaterThan(0);
  for (const text of texts) {
    expect(text.x, wordsOf(text)).toBeGreaterThanOrEqual(left - 0.1);
    expect(text.x + text.width, wordsOf(text)).toBeLessThanOrEqual(right + 0.1);
    // Comparing the words rather than a count makes a failure name the texts that overlap.
    expect(texts.filter((other) => other !== text && isOver(text, other)).map(wordsOf)).toEqual([]);
  }
}

/**
 * Takes the first run as the size of the whole line.
 */
const sizeOf = ({ runs }: TextMark) => runs[0]!.font.size;

function isOver(one: TextMark, other: TextMark): boolean {
  const isBeside = one.x + one.width <= other.x + 0.1 || other.x + other.width <= one.x + 0.1;
  // `y` is a baseline, so two texts that share part of the width need a distance of at least 0.9
  // of the smaller size. With sizes 10 and 8, that is 7.2.
  return !isBeside && Math.abs(one.y - other.y) < 0.9 * Math.min(sizeOf(one), sizeOf(other));
}

it('repeats the head of a table on each page, and keeps a row with its detail', () => {
  const pages = layOutPages(
    someDocument({ language: 'fr', size: 'a4', lines: 100 }),
    new Map(),
    measureWithoutCanvas,
  );
  const written = pages.map(({ marks }) => textsIn(marks).map(wordsOf));
  expect(pages.length).toBeGreaterThan(3);
  // The first page begins with other content and the last may end differently, so only the pages
  // between are compared. Index 0 is therefore page 2, hence `index + 2` below.
  for (const [index, texts] of written.slice(1, -1).entries()) {
    expect(texts.slice(0, 4)).toEqual(['№', 'Désignation', 'Qté', 'Total']);
    // The fifth text is the number of a row. A page that began with a detail would give `NaN` here
    // and fail.
    expect(Number(texts[4])).toBeGreaterThan(1);
    expect(texts.at(-1)).toBe(`${index + 2} / ${pages.length}`);
  }
  // Counts the row numbers 2 to 100, so no row is lost or printed twice. `1` is left out because
  // it can also be a quantity. Page numbers such as `2 / 5` do not match the pattern.
  expect(written.flat().filter((text) => /^\d+$/.test(text) && text !== '1')).toHaveLength(99);
});

it.each([
  ['warranty_card', 'a6'],
  ['intake_receipt', 'a5'],
] as const)('leaves the stamp and the signatures of a %s on its one sheet', (type, size) => {
  for (const [, language] of languages) {
    const settings = { ...resolveDocumentPrintSettings({}, type), ...language, size };
    // The long header takes more of the sheet, which makes it harder to fit on one.
    const paper = buildDocument({ ...delivered, shop: longHeader }, type, { settings, printCount: 0 });
    expect(layOutPages(paper as PrintDocument, new Map(), measureWithoutCanvas)).toHaveLength(1);
  }
});

it('keeps what it says of a device on one page', () => {
  // Nine devices keep the numbers to one digit, as the pattern `^\d\. ` below expects.
  const devices = Array.from({ length: 9 }, (_, index) => ({
    ...phone,
    id: `${index}`,
    itemIndex: index + 1,
  }));
  const settings = { ...resolveDocumentPrintSettings({}, 'warranty_card'), size: 'a6' } as const;
  const paper = buildDocument({ ...delivered, devices }, 'warranty_card', { settings, printCount: 0 });
  const pages = layOutPages(paper as PrintDocument, new Map(), measureWithoutCanvas);
  // On a single page, the comparison below could not show a device being split.
  expect(pages.length).toBeGreaterThan(1);
  for (const { marks } of pages) {
    const words = textsIn(marks).map(wordsOf);
    const begun = words.filter((text) => /^\d\. /.test(text));
    // If a device were split, one page would have its beginning and another its warranty, and the
    // counts would differ.
    expect(words.filter((text) => text.startsWith('Garantie jusqu'))).toHaveLength(begun.length);
  }
});

it('goes without a picture that cannot be opened', () => {
  const blocks = [docLogo(new Uint8Array(9)), docText('Merci')];
  const document = { ...someDocument({ language: 'fr', size: '80mm' }), blocks };
  // `layOutPicture` finds nothing in the empty map and returns a strip without height, so only the
  // text is left.
  const ticket = layOutTicket(document, '80mm', new Map(), measureWithoutCanvas);
  expect(textsIn(ticket.marks).map(wordsOf)).toEqual(['Merci']);
});

it('keeps the Arabic half of a label in one piece, with its figures and brackets', () => {
  const t = documentTexts({ language: 'fr', bilingual: true, arabicDigits: false, zone: defaultZone });
  const label = t.join(text('Reste (à {rate})', '', 'المتبقي (من {rate} SIM)'), { rate: '19 %' });
  const document = { ...someDocument({ language: 'fr', size: 'a4' }), blocks: [docText(label)] };
  const [page] = layOutPages(document, new Map(), measureWithoutCanvas);
  const runs = textsIn(page!.marks).flatMap((mark) => mark.runs);
  // The spaces in the Arabic half are expected as non-breaking ones, which holds it together when
  // lines are broken. Direction marks are removed before comparing, since they are not visible.
  expect(runs.map((run) => [withoutMarks(run.text), run.isRightToLeft])).toEqual([
    ['Reste (à 19 %) · ', false],
    ['المتبقي\u00a0(من\u00a019\u00a0%\u00a0SIM)', true],
  ]);
});

it('reads an Arabic label from the right that begins with another word', () => {
  const t = documentTexts({ language: 'ar', bilingual: false, arabicDigits: false, zone: defaultZone });
  const document = { ...someDocument({ language: 'ar', size: 'a4' }), blocks: [docText(t.join(serial))] };
  const [page] = layOutPages(document, new Map(), measureWithoutCanvas);
  // The array must match in length too, so the label has to be one run from right to left, not
  // several.
  expect(textsIn(page!.marks)[0]!.runs).toMatchObject([{ isRightToLeft: true }]);
});

it.each([
  ['words', 'un deux trois', ['un deux', 'trois']],
  ['line breaks', 'un\n\ndeux', ['un', '', 'deux']],
  ['a long word', 'un constitution', ['un', 'constitu', 'tion']],
  ['an amount', '12\u202f345\u00a0DA', ['12\u202f345', 'DA']],
  ['facts, without the dot between them', 'Samsung · Noir · A52', ['Samsung', 'Noir', 'A52']],
  ['between facts rather than in one', 'A 1 · B 2 3', ['A 1', 'B 2 3']],
  ['in a fact where that takes fewer lines', 'A · B 2 3 4 5', ['A · B 2', '3 4 5']],
])('breaks %s', (_, text, lines) => {
  expect(breakLines(text, 8, (line) => line.length)).toEqual(lines);
});
