export interface Point {
  readonly x: number;
  readonly y: number;
}

/** The lines that somebody drew with a finger, pen or mouse, in the pixels of the pad. */
export type Signature = readonly (readonly Point[])[];

type Canvas = CanvasRenderingContext2D | OffscreenCanvasRenderingContext2D;

const PEN_WIDTH = 2.5;
/** Doubled, as signatures are printed larger than they are drawn. */
const DENSITY = 2;

export function drawSignature(canvas: Canvas, signature: Signature): void {
  canvas.lineWidth = PEN_WIDTH;
  canvas.strokeStyle = 'black';
  canvas.fillStyle = 'black';
  for (const line of signature) drawLine(canvas, line);
}

/** Draws a curve through the middles between the points, which avoids corners. */
function drawLine(canvas: Canvas, [first, ...others]: readonly Point[]): void {
  if (!first) return;
  canvas.beginPath();
  if (others.length === 0) {
    canvas.arc(first.x, first.y, PEN_WIDTH / 2, 0, 2 * Math.PI);
    canvas.fill();
    return;
  }
  canvas.moveTo(first.x, first.y);
  for (const [index, point] of others.entries()) {
    const next = others[index + 1] ?? point;
    canvas.quadraticCurveTo(point.x, point.y, (point.x + next.x) / 2, (point.y + next.y) / 2);
  }
  canvas.stroke();
}

/** The signature in black on white, cropped, with room for the width of the pen. */
export async function signaturePng(signature: Signature): Promise<Uint8Array> {
  const xs = signature.flat().map(({ x }) => x);
  const ys = signature.flat().map(({ y }) => y);
  const left = Math.min(...xs) - PEN_WIDTH;
  const top = Math.min(...ys) - PEN_WIDTH;
  const width = Math.floor(Math.max(...xs) + PEN_WIDTH - left);
  const height = Math.floor(Math.max(...ys) + PEN_WIDTH - top);

  const picture = new OffscreenCanvas(width * DENSITY, height * DENSITY);
  const canvas = picture.getContext('2d')!;
  canvas.fillStyle = 'white';
  canvas.fillRect(0, 0, picture.width, picture.height);
  canvas.scale(DENSITY, DENSITY);
  canvas.translate(-left, -top);
  drawSignature(canvas, signature);
  return new Uint8Array(await (await picture.convertToBlob({ type: 'image/png' })).arrayBuffer());
}
