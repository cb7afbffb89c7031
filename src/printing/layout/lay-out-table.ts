/*
 * Lays out a table as pieces that each carry the same heading, which `flow` writes at the first
 * row and again on later pages. One helper sets the cells of headings, rows and details alike, so
 * their columns line up.
 */
import { sumOf } from '#core/data/group-by.ts';
import type { DocTable, DocTableRow, DocTextStyle } from '#documents/document.ts';
import type { Piece } from './lay-out-block.ts';
import { rule } from './marks.ts';
import { setText } from './set-text.ts';
import type { Sheet } from './sheet.ts';
import { beside, blank, type Strip } from './strip.ts';

const PALE = 0.74;

export function layOutTable({ header, rows, weights, endAligned }: DocTable, sheet: Sheet): Piece[] {
  const { before, after, paddingY, headLine, rowLine } = sheet.table;
  const all = sumOf(weights);
  const line = (cells: readonly string[], style: DocTextStyle, isHeading = false): Strip[] => {
    let x = 0;
    const columns = cells.map((cell, index) => {
      const isLast = index === cells.length - 1;
      // The last column takes what is left, so the columns end exactly at the edge of the sheet.
      const width = isLast ? sheet.width - x : (sheet.width * weights[index]!) / all;
      const isFigure = endAligned.includes(index);
      const strips = setText(cell, style, sheet, {
        width: width - before - after,
        align: isFigure ? 'end' : 'start',
        ltr: isFigure && !isHeading,
      });
      // `x` already points to the next column when the position is returned, hence `x - width`.
      x += width;
      return { x: x - width + before, strips };
    });
    return [blank(paddingY), ...beside(columns), blank(paddingY)];
  };

  const heading = [
    ...line(header, 'bold', true),
    { height: headLine * 2, marks: [rule(0, 0, sheet.width, headLine)] },
  ];
  const bodyRow = ({ cells, small, bold }: DocTableRow): Strip[] => {
    if (small) return line(cells, 'small');
    const below = rowLine ? [rule(0, 0, sheet.width, rowLine, PALE)] : [];
    return [...line(cells, bold ? 'bold' : 'normal'), { height: rowLine, marks: below }];
  };
  // Without rows no piece could carry the heading, so it is printed as content.
  if (rows.length === 0) return [{ strips: heading }];
  const pieces: { heading: Strip[]; strips: Strip[] }[] = [];
  for (const [index, row] of rows.entries()) {
    // The first detail stays with its row. On the next page, nobody would know what it belongs to.
    const isFirstDetail = row.small && index > 0 && !rows[index - 1]!.small;
    // A row with two details gives two pieces: the row with its first detail, and the second
    // detail alone.
    if (isFirstDetail) pieces.at(-1)!.strips.push(...bodyRow(row));
    else pieces.push({ heading, strips: bodyRow(row) });
  }
  return pieces;
}
