/*
 * Paints a three by three grid of numbered dots in a square that is 30 units wide. The line comes
 * first, so that the filled dots cover it and it shows only between them.
 */
import { cssFont } from '../fonts/font.ts';
import type { PatternMark } from '../layout/marks.ts';

const digits = [1, 2, 3, 4, 5, 6, 7, 8, 9];

/** Draws an unlock pattern as a line over nine dots. The first dot is black. */
export function paintPattern(
  context: CanvasRenderingContext2D,
  { x, y, width, digits: way }: PatternMark,
): void {
  const unit = width / 30;
  // Digits count along the rows from 1: digit 6 is in column 2 and row 1, counted from 0, so its
  // centre is 25 units right and 15 down.
  const centre = (digit: number): [x: number, y: number] => [
    x + (10 * ((digit - 1) % 3) + 5) * unit,
    y + (10 * Math.floor((digit - 1) / 3) + 5) * unit,
  ];
  context.strokeStyle = 'black';
  context.lineCap = 'round';
  context.lineJoin = 'round';
  context.lineWidth = 1.2 * unit;
  context.beginPath();
  // On an empty path, the first `lineTo` only sets the starting point.
  for (const digit of way) context.lineTo(...centre(digit));
  context.stroke();

  context.lineWidth = 0.5 * unit;
  context.font = cssFont({ family: 'app', size: 3.6 * unit, isBold: true });
  context.direction = 'ltr';
  context.textAlign = 'center';
  context.textBaseline = 'alphabetic';
  for (const digit of digits) {
    const [middle, height] = centre(digit);
    const isFirst = digit === way[0];
    context.beginPath();
    context.arc(middle, height, 3.2 * unit, 0, 2 * Math.PI);
    context.fillStyle = isFirst ? 'black' : 'white';
    context.fill();
    context.stroke();
    context.fillStyle = isFirst ? 'white' : 'black';
    context.fillText(String(digit), middle, height + 1.3 * unit);
  }
}
