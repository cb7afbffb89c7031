import { defaultRangeExtractor, useVirtualizer } from '@tanstack/react-virtual';
import { type RefObject, useCallback, useEffectEvent, useLayoutEffect, useRef } from 'react';
import { sameValue } from '#core/data/same-value.ts';
import { keepPlace } from './keep-place.ts';

export interface RowWindowOptions {
  ids: readonly string[];
  /** The height of a row, or a first guess when rows are measured. */
  rowHeight: number;
  gap?: number;
  /** How far down the first row is, in pixels: something scrolls away above it. */
  start?: number;
  /** All rows are drawn, because it is the page around them that scrolls. */
  embedded: boolean;
  /** The list starts again at its top when this changes. */
  order?: unknown;
  /** The row at the top. A list that takes the place of another one begins there, as when a phone is turned. */
  firstInSight: RefObject<number>;
  /** Runs once for the rows there are, when their end comes near. */
  onNearEnd?: (() => void) | undefined;
}

interface DrawnRow {
  index: number;
  /** Where it stands. The rows of an embedded list follow each other by themselves. */
  top: number | undefined;
}

interface RowWindow {
  scroller: RefObject<HTMLDivElement | null>;
  onScroll: () => void;
  rows: readonly DrawnRow[];
  /** Of all rows together. */
  height: number | undefined;
  /** The first and the last row in sight. */
  inSight: { startIndex: number; endIndex: number };
  /** The ref of a row whose height is not known beforehand. */
  measure: (row: HTMLElement | null) => void;
}

const nearEnd = 600;

/** Draws only the rows in sight, and stays with them when rows come, go or change places. */
export function useRowWindow(options: RowWindowOptions & { held: number }): RowWindow {
  const { ids, rowHeight, gap = 0, start = 0, embedded, order, held, firstInSight, onNearEnd } = options;
  const scroller = useRef<HTMLDivElement>(null);
  const place = useRef({ ids, order, index: 0, within: 0 });
  const endReachedWith = useRef<readonly string[]>([]);

  const virtualizer = useVirtualizer({
    enabled: !embedded,
    count: ids.length,
    getScrollElement: () => scroller.current,
    getItemKey: useCallback((index: number) => ids[index] ?? index, [ids]),
    estimateSize: () => rowHeight,
    gap,
    scrollMargin: start,
    overscan: 8,
    rangeExtractor: (range) => {
      const indexes = defaultRangeExtractor(range);
      return held < 0 || indexes.includes(held) ? indexes : [...indexes, held].sort((a, b) => a - b);
    },
  });

  function notePlace() {
    const top = scroller.current?.scrollTop ?? 0;
    const row = virtualizer.getVirtualItemForOffset(top);
    place.current = { ids, order, index: row?.index ?? 0, within: top - (row?.start ?? 0) };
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
    if (before.order !== order) {
      list.scrollTop = 0;
    } else if (before.ids !== ids && list.scrollTop > 0) {
      const index = keepPlace(before.ids, before.index, ids);
      const row = index === undefined ? undefined : virtualizer.measurementsCache[index];
      list.scrollTop = row ? row.start + before.within : 0;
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
