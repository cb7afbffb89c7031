import { joinBytes } from '#core/data/join-bytes.ts';
import type { PrintDocument } from '#documents/document.ts';
import type { MonoBitmap } from '../canvas/mono-bitmap.ts';
import { type PrinterProfile, rollIn } from '../printers/printer-profile.ts';
import type { TicketPaper } from '../ticket/ticket-sheet.ts';
import { escPosBlocks, isTextModePrintable } from './escpos-document.ts';
import { escPosRasterImage } from './escpos-raster.ts';

const initialise = [0x1b, 0x40];
const cut = [0x1d, 0x56, 0x30];
const openDrawer = [0x1b, 0x70, 0, 25, 250];

type DrawTicket = (document: PrintDocument, paper: TicketPaper) => Promise<MonoBitmap>;

/**
 * The commands for one copy of a document. It is printed as text if the printer's settings and fonts allow that, or
 * else as a picture.
 */
export async function renderEscPosDocument(
  document: PrintDocument,
  printer: PrinterProfile,
  draw: DrawTicket,
): Promise<Uint8Array> {
  const paper = rollIn(printer);
  const asText = printer.mode === 'text' && isTextModePrintable(document.blocks);
  return joinBytes([
    ...(asText
      ? [escPosBlocks(document.blocks, paper)]
      : [initialise, escPosRasterImage(await draw(document, paper))]),
    [0x1b, 0x64, printer.feedLinesBeforeCut],
    printer.hasCutter ? cut : [],
  ]);
}

/** The commands after the last copy. They also open the cash drawer if somebody may need change. */
export function afterTicket(document: PrintDocument, { openCashDrawer }: PrinterProfile): Uint8Array {
  return Uint8Array.from(openCashDrawer && document.type === 'payment_receipt' ? openDrawer : []);
}
