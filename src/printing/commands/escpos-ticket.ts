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
 * One copy of a document as a receipt printer takes it: in the printer's own letters where the printer is set to that and
 * has them all, else as a picture.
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

/** What comes after the last copy: the till opens for whoever has to give change. */
export function afterTicket(document: PrintDocument, { openCashDrawer }: PrinterProfile): Uint8Array {
  return Uint8Array.from(openCashDrawer && document.type === 'payment_receipt' ? openDrawer : []);
}
