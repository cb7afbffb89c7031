import type { LabelText, PrintLabel } from '#documents/label.ts';
import { drawBitmap, type MonoBitmap } from '../canvas/mono-bitmap.ts';
import { loadFonts } from '../fonts/font.ts';
import { moved } from '../layout/strip.ts';
import { labelInDots } from './dots.ts';
import { layOutElement, layOutLabelText } from './lay-out-label.ts';

/** Loads the fonts that labels need. */
export function loadLabelFonts(labels: readonly PrintLabel[]): Promise<void> {
  const elements = labels.flatMap((label) => label.elements);
  return loadFonts(elements.flatMap((element) => (element.kind === 'text' ? [element.text] : [])));
}

/** Draws a label at the resolution of its printer. Load the fonts first. */
export function drawLabel(label: PrintLabel, dpi: number): MonoBitmap {
  const { width, height } = labelInDots(label, dpi);
  return drawBitmap(
    width,
    height,
    label.elements.flatMap((element) => layOutElement(element, dpi)),
  );
}

interface PlacedBitmap {
  readonly x: number;
  readonly y: number;
  readonly bitmap: MonoBitmap;
}

/** Draws one text of a label, if the printer's built-in fonts lack some of its characters. */
export function drawLabelText(element: LabelText, dpi: number): PlacedBitmap {
  const text = layOutLabelText(element, dpi);
  const { size } = text.runs[0]!.font;
  const x = Math.max(0, Math.floor(text.x));
  const y = Math.max(0, Math.floor(text.y - 1.05 * size));
  // Leaves space for Arabic letters, which reach far below the line.
  const height = Math.ceil(text.y + 0.5 * size) - y;
  const width = Math.max(1, Math.ceil(text.x + text.width) - x);
  return { x, y, bitmap: drawBitmap(width, height, moved([text], -x, -y)) };
}
