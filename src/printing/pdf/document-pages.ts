/*
 * Turns a document into pages of positioned marks, with lengths in points. The fonts and pictures
 * are loaded first, because the layout measures text and runs synchronously after that. The fitted
 * strips are then mirrored for right-to-left documents, moved inside the margins and given page
 * numbers. The pages share one watermark, which is positioned around the middle of the page
 * instead of its corner.
 */
import type { PaperDocument } from '#documents/document.ts';
import { textsOfBlock } from '#documents/texts-of-block.ts';
import { loadFonts, type Measure } from '../fonts/font.ts';
import type { TextMark } from '../layout/marks.ts';
import { openPictures, type Pictures } from '../layout/pictures.ts';
import { setText } from '../layout/set-text.ts';
import type { Sheet } from '../layout/sheet.ts';
import { mirrored, moved } from '../layout/strip.ts';
import { fitPages } from './fit-pages.ts';
import type { Page } from './page.ts';
import { type PageFormat, pdfPageFormatFor } from './page-format.ts';

/** Lays out one copy of a document on pages. */
export async function documentPages(document: PaperDocument): Promise<Page[]> {
  const texts = [...document.blocks.flatMap(textsOfBlock), document.duplicateMark ?? ''];
  const [pictures] = await Promise.all([openPictures(document.blocks), loadFonts(texts)]);
  return layOutPages(document, pictures);
}

/** Load the fonts and pictures first. */
export function layOutPages(document: PaperDocument, pictures: Pictures, measure?: Measure): Page[] {
  const format = pdfPageFormatFor(document);
  const { margin } = format;
  // For a roll this stays infinite, so no page height limits the layout.
  const pageHeight = format.height - 2 * margin;
  const { sheet, pages: strips } = fitPages(document, pictures, { pageHeight, measure });
  // A roll is as long as its content, and copies are only marked at the top.
  const isRoll = format.height === Number.POSITIVE_INFINITY;
  const watermark = isRoll ? undefined : watermarkOf(document, sheet, format);
  return strips.map((strip, index) => {
    // Mirroring uses the width between the margins, so it must come before the move. The page
    // number is added afterwards and keeps its left-to-right order.
    const { marks, height } = sheet.isRightToLeft ? mirrored(strip, sheet.width) : strip;
    const number = strips.length > 1 ? pageNumber(`${index + 1} / ${strips.length}`, sheet, format) : [];
    return {
      width: format.width,
      height: isRoll ? height + 2 * margin : format.height,
      marks: [...moved(marks, margin, margin), ...number],
      watermark,
    };
  });
}

function pageNumber(text: string, sheet: Sheet, { height, margin }: PageFormat) {
  const [line] = setText(text, 'tiny', sheet, { align: 'center', ltr: true });
  // Centres the number vertically in the bottom margin, outside the area that the content may
  // fill.
  return moved(line!.marks, margin, height - margin / 2 - line!.height / 2);
}

/** The mark on copies, in large pale letters that fill the page. */
function watermarkOf(
  { duplicateMark }: PaperDocument,
  sheet: Sheet,
  format: PageFormat,
): TextMark | undefined {
  if (!duplicateMark) return undefined;
  const [line] = setText(duplicateMark, 'bold', sheet, { width: Number.POSITIVE_INFINITY });
  const [mark] = line?.marks ?? [];
  if (mark?.kind !== 'text') return undefined;
  // At 45 degrees a line across the whole width is √2 times as long as the width, and the mark may
  // take 85 % of that. On a page 595 points wide, a mark 120 points wide can grow about 5.96
  // times. With a font size of 10 the other limit is 7.2, so 5.96 wins.
  const most = (0.85 * format.width * Math.SQRT2) / mark.width;
  const scale = Math.min(72 / sheet.fontSize, most);
  const runs = mark.runs.map((run) => ({
    ...run,
    width: run.width * scale,
    font: { ...run.font, size: run.font.size * scale },
  }));
  // Centred by the height of the letters.
  return {
    kind: 'text',
    runs,
    x: (-mark.width * scale) / 2,
    y: 0.35 * sheet.fontSize * scale,
    width: mark.width * scale,
    shade: 0.88,
  };
}
