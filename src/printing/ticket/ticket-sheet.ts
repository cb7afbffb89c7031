import { isRightToLeft, type PrintDocument } from '#documents/document.ts';
import { type Measure, measureText } from '../fonts/font.ts';
import type { Sheet } from '../layout/sheet.ts';

/** The width of a receipt printer's paper in dots. */
export const ticketWidths = { '80mm': 576, '58mm': 384 } as const;

export type TicketPaper = keyof typeof ticketWidths;

const MILLIMETRE = 8;

/** A roll of thermal paper, in the dots of its printer. */
export function ticketSheet(
  document: PrintDocument,
  paper: TicketPaper,
  measure: Measure = measureText,
): Sheet {
  const width = ticketWidths[paper];
  return {
    width,
    millimetre: MILLIMETRE,
    isRightToLeft: isRightToLeft(document),
    measure,
    hasPdfFonts: false,
    fontSize: paper === '80mm' ? 25 : 22.5,
    scales: { tiny: 0.76, small: 0.85, normal: 1, bold: 1, title: 1.15, huge: 1.7 },
    lineHeight: 1.3,
    gap: 4,
    indent: 16,
    frame: { line: 3, paddingX: 6, paddingY: 3 },
    divider: { height: 10, line: 2, dash: 8, pause: 4 },
    rows: { gap: 12, mostValue: 1 },
    table: { before: 0, after: 6, paddingY: 0, headLine: 2, rowLine: 0 },
    signatures: { room: 56, line: 2, gap: 2, between: 24 },
    pictureWidth: 320,
    codes: {
      // In whole dots, because half dots would make some bars wider than others.
      barcodeModule: (modules) => (2 * modules <= width ? 2 : 1),
      qrModule: (millimetres, modules) => Math.max(1, Math.floor((millimetres * MILLIMETRE) / modules)),
      captionGap: 0,
      qrGap: 12,
      areSideBySide: false,
    },
  };
}
