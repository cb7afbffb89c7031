/*
 * Paints laid-out marks in the order of the list, so that later ones cover earlier ones. The kind
 * of a mark picks its branch. Text is split by `placedRuns`, and its runs are painted at their own
 * x on the y of the mark. Colours, fonts and alignment are set again wherever they are used,
 * because they stay on the context.
 */
import { cssFont } from '../fonts/font.ts';
import { type Mark, placedRuns, type TextMark, type TextRun } from '../layout/marks.ts';
import { paintPattern } from './paint-pattern.ts';

/** Draws marks on a canvas. Scale the canvas first, so that it uses the same unit as the marks. */
export function paintMarks(context: CanvasRenderingContext2D, marks: readonly Mark[]): void {
  for (const mark of marks) {
    switch (mark.kind) {
      case 'text':
        paintText(context, mark);
        break;
      case 'bars': {
        context.fillStyle = colorOf(mark.shade);
        context.beginPath();
        for (const bar of mark.bars) context.rect(mark.x + bar.x, mark.y + bar.y, bar.width, bar.height);
        context.fill();
        break;
      }
      case 'picture':
        context.drawImage(mark.picture, mark.x, mark.y, mark.width, mark.height);
        break;
      case 'pattern':
        paintPattern(context, mark);
        break;
    }
  }
}

function paintText(context: CanvasRenderingContext2D, mark: TextMark): void {
  context.fillStyle = colorOf(mark.shade);
  context.textAlign = 'left';
  context.textBaseline = 'alphabetic';
  for (const run of placedRuns(mark)) paintRun(context, run, run.x, mark.y);
}

function paintRun(context: CanvasRenderingContext2D, run: TextRun, x: number, y: number): void {
  const { text, font, isRightToLeft, width } = run;
  context.font = cssFont(font);
  context.direction = isRightToLeft ? 'rtl' : 'ltr';
  // Many devices have no Helvetica. Their substitute is stretched to the same width.
  const scale = font.family === 'helvetica' ? width / context.measureText(text).width : 1;
  // The origin moves to the run before the stretch, so the run grows from its left edge and x
  // itself is not scaled. Without the restore, the next run would inherit both changes.
  context.save();
  context.translate(x, y);
  context.scale(scale, 1);
  context.fillText(text, 0, 0);
  context.restore();
}

export function colorOf(shade = 0): string {
  // Goes from 0, black, to 1, white: 0.5 gives 127.5, which rounds to 128.
  const part = Math.round(shade * 255);
  return `rgb(${part} ${part} ${part})`;
}
