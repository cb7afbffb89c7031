import type { Measure } from '#printing/fonts/font.ts';
import { helveticaWidth } from '#printing/fonts/pdf-fonts.ts';
import type { PlaceDrawing } from '#printing/pdf/place-picture.ts';
import { shapeText, UNITS } from './shape-text.ts';

/** The width of a line, as `placeOutlines` draws it. */
export const measureOutlines: Measure = (text, { family, size, isBold }) => {
  const width = family === 'helvetica' ? helveticaWidth(text, isBold) : shapeText(text, isBold, true).width;
  return (width * size) / UNITS;
};

/** Draws text that the standard fonts of PDF cannot show, as outlines. Repeated text is stored once in the file. */
export const placeOutlines: PlaceDrawing = async (mark, file, known) => {
  if (mark.kind !== 'text') throw new Error(`The server draws no ${mark.kind}`);
  const [{ text, font, isRightToLeft }] = mark.runs as [(typeof mark.runs)[number]];
  const { size, isBold } = font;
  const area = { x: mark.x, y: mark.y - 1.1 * size, width: mark.width, height: 1.7 * size };
  const key = JSON.stringify([text, font, isRightToLeft, mark.shade]);
  // A drawing is 1 × 1 unit large. The page scales it to its place.
  const scale = [size / UNITS / area.width, 0, 0, size / UNITS / area.height, 0, 0.6 / 1.7];
  const { outlines } = shapeText(text, isBold, isRightToLeft);
  const content = `${scale.map((value) => value.toFixed(7)).join(' ')} cm ${mark.shade ?? 0} g ${outlines} f`;
  const drawing =
    known.get(key) ??
    file.addStream('/Type /XObject /Subtype /Form /BBox [-1 -1 2 2]', new TextEncoder().encode(content));
  known.set(key, drawing);
  return { ...area, id: await drawing };
};
