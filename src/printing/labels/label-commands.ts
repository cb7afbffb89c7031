/*
 * Turns labels into one byte array each, in the order given. TSPL and ZPL programs receive the
 * number of copies, while ESC/POS printers get a drawn picture that is repeated here.
 */
import type { PrinterLanguage } from '#core/codes/printing.ts';
import { joinBytes } from '#core/data/join-bytes.ts';
import type { PrintLabel } from '#documents/label.ts';
import { escPosRasterImage } from '../commands/escpos-raster.ts';
import { drawLabel, loadLabelFonts } from './draw-label.ts';
import { tsplProgram } from './tspl.ts';
import { zplProgram } from './zpl.ts';

interface LabelPrinter {
  readonly language: PrinterLanguage;
  readonly dpi: number;
}

/** The commands that print each label `copies` times, in the language of the printer. */
export async function renderLabelsForPrinter(
  labels: readonly PrintLabel[],
  copies: number,
  { language, dpi }: LabelPrinter,
): Promise<Uint8Array<ArrayBuffer>[]> {
  // Has to finish before a branch runs, because drawing with fonts that are not loaded would give
  // texts other widths.
  await loadLabelFonts(labels);
  switch (language) {
    case 'tspl':
      return labels.map((label) => tsplProgram(label, copies, dpi));
    case 'zpl':
      // `zplProgram` returns text, so it still has to become bytes.
      return labels.map((label) => new TextEncoder().encode(zplProgram(label, copies, dpi)));
    case 'escpos':
      return labels.map((label) => pictureOfLabel(label, copies, dpi));
    default:
      throw new Error(`UnsupportedPrinterLanguage: ${language}`);
  }
}

const reset = [0x1b, 0x40];
const toNextLabel = [0x1d, 0x0c];

function pictureOfLabel(label: PrintLabel, copies: number, dpi: number): Uint8Array<ArrayBuffer> {
  const picture = escPosRasterImage(drawLabel(label, dpi));
  // The label is drawn once and its bytes are repeated, each time followed by the move to the next
  // label.
  return joinBytes([reset, ...Array.from({ length: copies }, () => [picture, toNextLabel]).flat()]);
}
