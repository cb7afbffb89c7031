/*
 * Derives the measurements for laying out a PDF from the document's paper size and a density. Text
 * size, line height and the spaces between blocks and around dividers shrink with the density,
 * while margins, indents and code sizes do not. On thermal paper the modules of codes are also
 * rounded to whole printer dots.
 */
import { isRightToLeft, type PaperDocument } from '#documents/document.ts';
import { type DocumentSize, paperSizes } from '#documents/paper-sizes.ts';
import { type Measure, measureText } from '../fonts/font.ts';
import type { Sheet } from '../layout/sheet.ts';
import { usualPrinter } from '../printers/printer-profile.ts';
import { MILLIMETRE, POINTS, pdfPageFormatFor } from './page-format.ts';

/**
 * In points, before the density is applied. Sizes that are missing here get 8.5.
 */
const fontSizes: Partial<Record<DocumentSize, number>> = { a4: 10, a5: 9, '58mm': 7.5 };

/** From the normal layout to the tightest that is still easy to read. */
export const densities = [
  { text: 1, lineHeight: 1.25, space: 1 },
  { text: 1, lineHeight: 1.15, space: 0.6 },
  { text: 0.92, lineHeight: 1.15, space: 0.5 },
  { text: 0.86, lineHeight: 1.12, space: 0.4 },
] as const;

interface SheetOptions {
  readonly measure?: Measure | undefined;
  readonly density?: (typeof densities)[number];
}

/** A page of a PDF, in points. */
export function pdfSheet(
  document: PaperDocument,
  { measure = measureText, density = densities[0] }: SheetOptions = {},
): Sheet {
  const { size } = document;
  const format = pdfPageFormatFor(document);
  // The layout works without margins. They are added when the marks are moved onto the page.
  const width = format.width - 2 * format.margin;
  const isRoll = paperSizes[size].layout === 'thermal';
  // Receipt printers have coarse dots: a scanner reads only codes that are made of whole ones.
  const dot = isRoll ? POINTS / usualPrinter.dpi : undefined;
  // Rounds down to whole dots, but never below one. With dots of 0.36 points, a length of 1 point
  // becomes two dots, or 0.72. The added 0.01 keeps a length that is three dots except for a
  // floating-point error from falling to two. Without dots the length stays as it is.
  const inDots = (length: number) => (dot ? Math.max(1, Math.floor(length / dot + 0.01)) * dot : length);
  return {
    width,
    millimetre: MILLIMETRE,
    isRightToLeft: isRightToLeft(document),
    measure,
    hasPdfFonts: true,
    fontSize: (fontSizes[size] ?? 8.5) * density.text,
    scales: { tiny: 0.78, small: 0.88, normal: 1, bold: 1, title: 1.2, huge: 1.75 },
    lineHeight: density.lineHeight,
    gap: 1.2 * density.space * MILLIMETRE,
    indent: 3 * MILLIMETRE,
    frame: { line: 1.2, paddingX: 2 * MILLIMETRE, paddingY: 0.6 * MILLIMETRE },
    divider: { height: (1 + density.space) * MILLIMETRE, line: 0.6, dash: 3, pause: 3 },
    rows: { gap: 2 * MILLIMETRE, mostValue: 0.45 },
    table: {
      before: MILLIMETRE,
      after: MILLIMETRE,
      paddingY: 0.8 * MILLIMETRE,
      headLine: 0.8,
      rowLine: 0.4,
    },
    signatures: { room: 8 * MILLIMETRE, line: 0.8, gap: MILLIMETRE, between: 6 * MILLIMETRE },
    pictureWidth: width,
    codes: {
      // The barcode fills 50 mm, or the sheet's width if that is less. Rounding down may leave it
      // narrower, but the minimum of one dot can make a code with very many modules wider.
      barcodeModule: (modules) => inDots(Math.min(50 * MILLIMETRE, width) / modules),
      qrModule: (millimetres, modules) => inDots((millimetres * MILLIMETRE) / modules),
      dot,
      captionGap: 0.5 * MILLIMETRE,
      qrGap: 2 * MILLIMETRE,
      areSideBySide: paperSizes[size].layout === 'page',
    },
  };
}
