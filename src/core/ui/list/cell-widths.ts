import { type RefObject, useEffect, useEffectEvent, useLayoutEffect } from 'react';
import { textScale } from '../layout/text-size.ts';
import type { Column } from './column.ts';

/** The widths that columns need so that nothing in their drawn cells is cut off, by column key, in the pixels of `useWidth`. */
export type CellWidths = Readonly<Record<string, number>>;

/** No figure is wider. What is longer is a phrase, which may be cut off at its end. */
const widestFigure = 240;

/**
 * Reports the columns whose cells are too narrow for an amount, a date or a reference. Typed texts are never among them, as
 * `UserText` shortens itself.
 */
export function useCutCells(
  table: RefObject<HTMLElement | null>,
  columns: readonly Column<never>[],
  onCut: (widths: CellWidths) => void,
): void {
  const measure = useEffectEvent(() => {
    const widths: Record<string, number> = {};
    const scale = textScale();
    for (const row of table.current?.querySelectorAll<HTMLTableRowElement>('tr[data-row]') ?? []) {
      const cells = [...row.cells].slice(-columns.length);
      for (const [place, cell] of cells.entries()) {
        const width = cell.offsetWidth / scale;
        const needed = Math.min(width + (cell.scrollWidth - cell.clientWidth) / scale, widestFigure);
        const { key } = columns[place]!;
        if (needed > width) widths[key] = Math.max(widths[key] ?? 0, needed);
      }
    }
    if (Object.keys(widths).length > 0) onCut(widths);
  });
  // After each drawing, as scrolling brings other rows.
  useLayoutEffect(() => measure());
  useEffect(() => {
    const remeasure = () => measure();
    document.fonts.addEventListener('loadingdone', remeasure);
    return () => document.fonts.removeEventListener('loadingdone', remeasure);
  }, []);
}
