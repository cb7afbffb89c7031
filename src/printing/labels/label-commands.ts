import type { PrinterLanguage } from '#core/codes/printing.ts';
import type { PrintLabel } from '#documents/label.ts';
import { escPosRasterImage } from '../commands/escpos-raster.ts';
import { joinBytes } from '../commands/join-bytes.ts';
import { drawLabel, loadLabelFonts } from './draw-label.ts';
import { tsplProgram } from './tspl.ts';
import { zplProgram } from './zpl.ts';

interface LabelPrinter {
  readonly language: PrinterLanguage;
  readonly dpi: number;
}

/** A printer that is given a PDF, and takes no commands. */
export class UnsupportedPrinterLanguage extends Error {
  override name = 'UnsupportedPrinterLanguage';
  constructor(language: PrinterLanguage) {
    super(`UnsupportedPrinterLanguage: ${language}`);
  }
}

/** The commands of each label, with its copies, in the language of its printer. */
export async function renderLabelsForPrinter(
  labels: readonly PrintLabel[],
  { language, dpi }: LabelPrinter,
): Promise<Uint8Array<ArrayBuffer>[]> {
  await loadLabelFonts(labels);
  switch (language) {
    case 'tspl':
      return labels.map((label) => tsplProgram(label, dpi));
    case 'zpl':
      return labels.map((label) => new TextEncoder().encode(zplProgram(label, dpi)));
    case 'escpos':
      return labels.map((label) => pictureOfLabel(label, dpi));
    default:
      throw new UnsupportedPrinterLanguage(language);
  }
}

const reset = [0x1b, 0x40];
const toNextLabel = [0x1d, 0x0c];

function pictureOfLabel(label: PrintLabel, dpi: number): Uint8Array<ArrayBuffer> {
  const picture = escPosRasterImage(drawLabel(label, dpi));
  return joinBytes([reset, ...Array.from({ length: label.copies }, () => [picture, toNextLabel]).flat()]);
}
