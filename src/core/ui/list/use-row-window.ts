import { defaultRangeExtractor, useVirtualizer } from '@tanstack/react-virtual';
import {
  type RefObject,
  startTransition,
  useCallback,
  useEffect,
  useEffectEvent,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { sameValue } from '#core/data/same-value.ts';
import { settle } from '../actions/settling.tsx';
import { keepPlace } from './keep-place.ts';

export interface RowWindowOptions {
  ids: readonly string[];
  /** The height of each row, or an estimate if rows are measured. */
  rowHeight: number;
  gap?: number;
  /** The distance of the first row from the top, in pixels, for content above the rows that scrolls with them. */
  start?: number;
  /** The surrounding page scrolls, so all rows are drawn. */
  embedded: boolean;
  /** When this changes, the list starts again at its top. */
  order?: unknown;
  /** What the rows were chosen by. When it changes, too. */
  filter?: unknown;
  /** The first visible row. If another list takes over, for instance because a phone is rotated, it starts with the same row. */
  firstInSight: RefObject<number>;
  /** Called when the user approaches the end, once for the present rows. */
  onNearEnd?: (() => void) | undefined;
}

interface DrawnRow {
  index: number;
  /** The row's position. Undefined in an embedded list, where rows simply follow each other. */
  top: number | undefined;
}

interface RowWindow {
  scroller: RefObject<HTMLDivElement | null>;
  onScroll: () => void;
  rows: readonly DrawnRow[];
  /** The height of all rows together. */
  height: number | undefined;
  /** The first and last visible rows. */
  inSight: { startIndex: number; endIndex: number };
  /** The ref for rows whose height is not known in advance. */
  measure: (row: HTMLElement | null) => void;
}

const nearEnd = 600;
const REST_MS = 300;

/**
 * How many rows are drawn beyond those in sight, so that whoever scrolls finds them ready. They come a moment after the others:
 * when a page appears, all that it has drawn is laid out at once.
 */
function useSpareRows(): number {
  const [isAtRest, setAtRest] = useState(false);
  useEffect(() => {
    const rest = setTimeout(() => startTransition(() => setAtRest(true)), REST_MS);
    return () => {
      clearTimeout(rest);
      setAtRest(false);
    };
  }, []);
  return isAtRest ? 8 : 1;
}

/** Draws only the visible rows, and keeps them in place when others are added, removed or moved. */
export function useRowWindow(options: RowWindowOptions & { held: number }): RowWindow {
  const {
    ids,
    rowHeight,
    gap = 0,
    start = 0,
    embedded,
    order,
    filter,
    held,
    firstInSight,
    onNearEnd,
  } = options;
  const scroller = useRef<HTMLDivElement>(null);
  const place = useRef({ ids, order, filter, index: 0, within: 0 });
  const endReachedWith = useRef<readonly string[]>([]);

  const virtualizer = useVirtualizer({
    enabled: !embedded,
    count: ids.length,
    getScrollElement: () => scroller.current,
    getItemKey: useCallback((index: number) => ids[index] ?? index, [ids]),
    estimateSize: () => rowHeight,
    gap,
    scrollMargin: start,
    overscan: useSpareRows(),
    rangeExtractor: (range) => {
      const indexes = defaultRangeExtractor(range);
      return held < 0 || indexes.includes(held) ? indexes : [...indexes, held].sort((a, b) => a - b);
    },
  });

  function notePlace() {
    const top = scroller.current?.scrollTop ?? 0;
    const row = virtualizer.getVirtualItemForOffset(top);
    place.current = { ids, order, filter, index: row?.index ?? 0, within: top - (row?.start ?? 0) };
    firstInSight.current = place.current.index;
  }

  const begin = useEffectEvent(() => {
    const isAtTop = scroller.current?.scrollTop === 0;
    if (isAtTop && !embedded && firstInSight.current > 0)
      virtualizer.scrollToIndex(firstInSight.current, { align: 'start' });
  });
  useLayoutEffect(() => begin(), []);

  useLayoutEffect(() => {
    const list = scroller.current;
    if (!list || embedded) return;
    const before = place.current;
    if (before.order !== order || !sameValue(before.filter, filter)) {
      list.scrollTop = 0;
    } else if (before.ids !== ids) {
      // At the top, people see what has come.
      const index = list.scrollTop > 0 ? keepPlace(before.ids, before.index, ids) : 0;
      const row = index === undefined ? undefined : virtualizer.measurementsCache[index];
      if (list.scrollTop > 0) list.scrollTop = row ? row.start + before.within : 0;
      const seen = before.ids.slice(before.index, before.index + virtualizer.getVirtualItems().length);
      const hasMoved = seen.some((id, place) => id !== ids[(index ?? 0) + place]);
      if (hasMoved) settle(list.lastElementChild);
    }
    notePlace();
  });

  function onScroll() {
    const list = scroller.current;
    if (!list || embedded) return;
    notePlace();
    const left = list.scrollHeight - list.scrollTop - list.clientHeight;
    if (!onNearEnd || left > nearEnd || sameValue(endReachedWith.current, ids)) return;
    endReachedWith.current = ids;
    onNearEnd();
  }

  return {
    scroller,
    onScroll,
    rows: embedded
      ? ids.map((_id, index) => ({ index, top: undefined }))
      : virtualizer.getVirtualItems().map((row) => ({ index: row.index, top: row.start - start })),
    height: embedded ? undefined : virtualizer.getTotalSize(),
    inSight: virtualizer.range ?? { startIndex: 0, endIndex: 0 },
    measure: virtualizer.measureElement,
  };
}
