import type { PrinterLanguage } from '#core/codes/printing.ts';
import type { PrintLabel } from '#documents/label.ts';
import { rasterCommands } from '../esc-pos/raster-commands.ts';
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

/** Writes labels, with their copies, in the language of a label printer. */
export async function renderLabelsForPrinter(
  labels: readonly PrintLabel[],
  { language, dpi }: LabelPrinter,
): Promise<Uint8Array<ArrayBuffer>> {
  await loadLabelFonts(labels);
  switch (language) {
    case 'tspl':
      return joinBytes(labels.flatMap((label) => tsplProgram(label, dpi)));
    case 'zpl':
      return joinBytes(labels.map((label) => zplProgram(label, dpi)));
    case 'escpos':
      return joinBytes([RESET, ...labels.flatMap((label) => rasterCopies(label, dpi))]);
    default:
      throw new UnsupportedPrinterLanguage(language);
  }
}

const RESET = Uint8Array.of(0x1b, 0x40);
const TO_NEXT_LABEL = Uint8Array.of(0x1d, 0x0c);

function rasterCopies(label: PrintLabel, dpi: number): Uint8Array<ArrayBuffer>[] {
  const picture = rasterCommands(drawLabel(label, dpi));
  return Array.from({ length: label.copies }, () => [...picture, TO_NEXT_LABEL]).flat();
}

async function joinBytes(
  parts: readonly (string | Uint8Array<ArrayBuffer>)[],
): Promise<Uint8Array<ArrayBuffer>> {
  return new Uint8Array(await new Blob([...parts]).arrayBuffer());
}
