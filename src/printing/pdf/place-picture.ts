import { paintMarks } from '../canvas/paint-marks.ts';
import type { Mark, TextMark, TextRun } from '../layout/marks.ts';
import { moved } from '../layout/strip.ts';
import { POINTS } from './page-format.ts';
import type { PdfObjects } from './pdf-objects.ts';

/** Pictures have 300 dots per inch. */
const SCALE = 300 / POINTS;

interface Area {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
}

/** Each line of text has only one run here. */
export type DrawnMark = Exclude<Mark, { kind: 'bars' }>;

/** Stores a drawing in the file and returns its position. Repeated drawings are stored once. */
export type PlaceDrawing = (
  mark: DrawnMark,
  file: PdfObjects,
  known: Map<string, Promise<number>>,
) => Promise<Area & { id: number }>;

/** Draws text that the PDF's fonts cannot show, such as Arabic, as a picture. Repeated words are stored once. */
export const placePicture: PlaceDrawing = async (mark, file, pictures) => {
  const area = areaOf(mark);
  const key = mark.kind === 'text' ? wordsOf(mark) : `picture ${pictures.size}`;
  const shade = mark.kind === 'text' ? (mark.shade ?? 0) : undefined;
  const picture = pictures.get(key) ?? addPicture(file, pixelsOf(mark, area), shade);
  pictures.set(key, picture);
  return { ...area, id: await picture };
};

function wordsOf({ runs, shade }: TextMark): string {
  const [{ text, font, isRightToLeft }] = runs as [TextRun];
  return JSON.stringify([text, font, isRightToLeft, shade]);
}

/** The area of the picture. Letters reach beyond their line, especially below it. */
function areaOf(mark: DrawnMark): Area {
  if (mark.kind === 'pattern') return { ...mark, height: mark.width };
  if (mark.kind === 'picture') return mark;
  const { size } = mark.runs[0]!.font;
  return {
    x: mark.x - 0.2 * size,
    y: mark.y - 1.1 * size,
    width: mark.width + 0.4 * size,
    height: 1.7 * size,
  };
}

let context: CanvasRenderingContext2D | undefined;

function pixelsOf(mark: DrawnMark, area: Area): ImageData {
  context ??= document.createElement('canvas').getContext('2d', { willReadFrequently: true })!;
  const width = Math.ceil(area.width * SCALE);
  const height = Math.ceil(area.height * SCALE);
  context.canvas.width = width;
  context.canvas.height = height;
  context.scale(width / area.width, height / area.height);
  paintMarks(context, moved([mark], -area.x, -area.y));
  return context.getImageData(0, 0, width, height);
}

/** Stores a picture and its transparency. Text has only one colour, so its shape is in the transparency. */
async function addPicture(
  file: PdfObjects,
  { width, height, data }: ImageData,
  shade?: number,
): Promise<number> {
  const mask = await file.addStream(facts(width, height, 'Gray'), partsOf(data, [3]));
  const through = `/SMask ${mask} 0 R`;
  if (shade !== undefined) {
    return file.addStream(`${facts(1, 1, 'Gray')} ${through}`, Uint8Array.of(Math.round(shade * 255)));
  }
  return file.addStream(`${facts(width, height, 'RGB')} ${through}`, partsOf(data, [0, 1, 2]));
}

/** Picks some of the four bytes of each pixel. */
function partsOf(data: Uint8ClampedArray, places: readonly number[]): Uint8Array<ArrayBuffer> {
  const parts = new Uint8Array((data.length / 4) * places.length);
  let next = 0;
  for (let pixel = 0; pixel < data.length; pixel += 4) {
    for (const place of places) parts[next++] = data[pixel + place]!;
  }
  return parts;
}

function facts(width: number, height: number, colors: 'Gray' | 'RGB'): string {
  return `/Type /XObject /Subtype /Image /Width ${width} /Height ${height} /ColorSpace /Device${colors} /BitsPerComponent 8`;
}
