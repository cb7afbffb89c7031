import type { DocRow } from '#documents/document.ts';
import { setText, widthOf } from './set-text.ts';
import type { Sheet } from './sheet.ts';
import { beside, type Strip } from './strip.ts';

/** A label, and its value at the other end of the last line. */
export function layOutRow({ label, value, style, valueLtr, indent }: DocRow, sheet: Sheet): Strip[] {
  const { rows, width } = sheet;
  const x = indent * sheet.indent;
  const room = width - x;
  const setValue = (most: number) => {
    const natural = widthOf(setText(value, style, sheet, { width: most, ltr: valueLtr }));
    const lines = setText(value, style, sheet, { width: natural, align: 'end', ltr: valueLtr });
    return { x: width - natural, strips: lines, width: natural };
  };
  const setLabel = (most: number) => ({ x, strips: setText(label, style, sheet, { width: most }) });

  if (rows.kind === 'shared') {
    const labelWidth = width * (1 - rows.valueShare) - x - rows.gap;
    return beside([setLabel(labelWidth), setValue(width * rows.valueShare)], 'bottom');
  }
  const shown = setValue(room);
  const labelWidth = room - shown.width - rows.gap;
  return labelWidth >= rows.leastLabel * room
    ? beside([setLabel(labelWidth), shown], 'bottom')
    : [...beside([setLabel(room)]), ...beside([shown])];
}
