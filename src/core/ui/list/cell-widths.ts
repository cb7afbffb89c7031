import { type RefObject, useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react';
import { textScale } from '../layout/text-size.ts';
import type { Column } from './column.ts';

/** The widths that columns need so that nothing in their drawn cells is cut off, by column key, in the pixels of `useWidth`. */
export type CellWidths = Readonly<Record<string, number>>;

/** No figure is wider. What is longer is a phrase, which may be cut off at its end. */
const widestFigure = 240;

/**
 * Reports the columns whose cells are too narrow for an amount, a date, a reference, a status or a word of their title. Typed
 * texts are never among them, as `UserText` shortens itself.
 */
export function useCutCells(
  table: RefObject<HTMLElement | null>,
  columns: readonly Column<never>[],
  onCut: (widths: CellWidths) => void,
): void {
  /** Most rows stay as they are when scrolling brings others: each is measured once for its text and the columns' widths. */
  const measured = useRef(new WeakMap<Element, string>());
  const measure = useEffectEvent(() => {
    const widths: Record<string, number> = {};
    const scale = textScale();
    const rows = [...(table.current?.querySelectorAll('tr') ?? [])];
    const room = Array.from(rows.at(-1)?.cells ?? [], (cell) => cell.getBoundingClientRect().width).join();
    for (const row of rows) {
      const drawn = `${room} ${row.textContent}`;
      if (measured.current.get(row) === drawn) continue;
      measured.current.set(row, drawn);
      const cells = [...row.cells].slice(-columns.length);
      for (const [place, cell] of cells.entries()) {
        const width = cell.offsetWidth / scale;
        const needed = Math.min(width + missingWidth(cell) / scale, widestFigure);
        const { key } = columns[place]!;
        if (needed > width) widths[key] = Math.max(widths[key] ?? 0, needed);
      }
    }
    if (Object.keys(widths).length > 0) onCut(widths);
  });
  // After each drawing, as scrolling brings other rows.
  useLayoutEffect(() => measure());
  useEffect(() => {
    const remeasure = () => {
      measured.current = new WeakMap();
      measure();
    };
    document.fonts.addEventListener('loadingdone', remeasure);
    return () => document.fonts.removeEventListener('loadingdone', remeasure);
  }, []);
}

/** How much wider a cell has to be. Words that may have two lines, such as those of a status, are marked `data-whole`. */
function missingWidth(cell: HTMLElement): number {
  const hidden = cell.scrollWidth - cell.clientWidth;
  const missing = hidden > 0 || lacksPartOfPixel(cell) ? hidden + 1 : 0;
  const words = cell.querySelector('[data-whole]');
  if (!words) return missing;
  const { clientWidth, clientHeight, scrollWidth, scrollHeight } = words;
  // How much wider words have to be for two lines shows only when they have it.
  const isCut = scrollHeight > clientHeight + 4;
  return Math.max(missing, scrollWidth - clientWidth, isCut ? 16 : 0);
}

/** Text ends in "…" for a tenth of a pixel, too. `scrollWidth` is rounded, and does not tell. */
function lacksPartOfPixel(cell: HTMLElement): boolean {
  const text = document.createRange();
  text.selectNodeContents(cell);
  const borders = cell.offsetWidth - cell.clientWidth;
  const missing = text.getBoundingClientRect().width - (cell.getBoundingClientRect().width - borders);
  return missing > 0.05 && missing < 1;
}
