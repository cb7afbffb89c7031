import type { DocRow } from '#documents/document.ts';
import { setText, widthOf } from './set-text.ts';
import type { Sheet } from './sheet.ts';
import { beside, type Column, type Strip } from './strip.ts';

/** If a value leaves less than this part of the line for its label, it is put below the label. */
const LEAST_LABEL = 0.35;

/**
 * A label with its value at the end of the line. If the label has more lines than the value, the value stands beside
 * the last one.
 */
export function layOutRow({ label, value, style, valueLtr, indent }: DocRow, sheet: Sheet): Strip[] {
  const { rows, width } = sheet;
  const x = indent * sheet.indent;
  const room = width - x;
  const most = Math.min(room, width * rows.mostValue);
  const natural = widthOf(setText(value, style, sheet, { width: most, ltr: valueLtr }));
  const lines = setText(value, style, sheet, { width: natural, align: 'end', ltr: valueLtr });
  const shown = { x: width - natural, strips: lines };
  const setLabel = (labelWidth: number) => ({
    x,
    strips: setText(label, style, sheet, { width: labelWidth }),
  });

  const besideIt = room - natural - rows.gap;
  return besideIt >= LEAST_LABEL * room
    ? besideEachOther(setLabel(besideIt), shown)
    : [...beside([setLabel(room)]), ...beside([shown])];
}

function besideEachOther(label: Column, value: Column): Strip[] {
  return beside([label, value], value.strips.length > label.strips.length ? 'top' : 'bottom');
}
