import {
  type ChangeEvent,
  type FocusEvent,
  type KeyboardEvent,
  type MouseEvent,
  useEffect,
  useEffectEvent,
  useRef,
  useState,
} from 'react';
import { flushSync } from 'react-dom';
import { useLongPress } from '../actions/use-long-press.ts';
import { type RowWindowOptions, useRowWindow } from './use-row-window.ts';

export interface Point {
  x: number;
  y: number;
}

interface RowListOptions<Row> extends RowWindowOptions {
  rows: readonly Row[];
  onPress?: ((row: Row) => void) | undefined;
  /** Called after a long press on a row. */
  onHold?: ((row: Row) => void) | undefined;
  /** Called for a right click or the menu key. */
  onMenu?: ((row: Row, at: Point) => void) | undefined;
  /** Called for the row's check box or the space bar. */
  onToggle?: ((row: Row) => void) | undefined;
}

/**
 * Handles touch, mouse and keyboard for a list that only draws its visible rows. The Tab key reaches one row, and the arrow
 * keys move from there. Each row needs `data-row` with its index, but no handlers of its own.
 */
export function useRowList<Row>(options: RowListOptions<Row>) {
  const { rows, ids, onPress, onHold, onMenu, onToggle = onPress } = options;
  const [focusedId, setFocusedId] = useState<string>();
  const focused = focusedId === undefined ? -1 : ids.indexOf(focusedId);
  const list = useRowWindow({ ...options, held: focused });
  const { startIndex, endIndex } = list.inSight;

  const lastFocused = useRef(-1);
  const goOn = useEffectEvent(() => {
    const isNowhere = document.activeElement?.matches('body, [data-page]');
    if (isNowhere && lastFocused.current >= 0) focusRow(lastFocused.current);
  });
  const isGone = focusedId !== undefined && focused < 0 && ids.length > 0;
  useEffect(() => {
    if (!isGone) return;
    // A dialog that removed the row may still be closing.
    const closing = setTimeout(goOn, 300);
    return () => clearTimeout(closing);
  }, [isGone]);

  function moveFocus(index: number) {
    focusRow(index)?.scrollIntoView({ block: 'nearest' });
  }

  function focusRow(index: number) {
    const next = Math.min(Math.max(index, 0), ids.length - 1);
    flushSync(() => setFocusedId(ids[next]));
    const row = list.scroller.current?.querySelector<HTMLElement>(`[data-row="${next}"]`);
    (row?.querySelector<HTMLElement>('[data-takes-focus]') ?? row)?.focus({ preventScroll: true });
    return row;
  }

  function onKeyDown(event: KeyboardEvent) {
    const { element, index, row } = rowOf(event.target);
    if (!row || !isRowItself(event.target, element) || event.ctrlKey || event.altKey || event.metaKey) return;
    const page = Math.max(endIndex - startIndex - 1, 1);
    const actions: Record<string, () => void> = {
      Enter: () => onPress?.(row),
      ' ': () => onToggle?.(row),
      ArrowDown: () => moveFocus(index + 1),
      ArrowUp: () => moveFocus(index - 1),
      PageDown: () => moveFocus(index + page),
      PageUp: () => moveFocus(index - page),
      Home: () => moveFocus(0),
      End: () => moveFocus(ids.length - 1),
    };
    if (!actions[event.key]) return;
    event.preventDefault();
    actions[event.key]?.();
  }

  function onClick(event: MouseEvent) {
    const { element, row } = rowOf(event.target);
    const marksText = getSelection()?.type === 'Range';
    if (row && !marksText && !isControl(event.target, element)) onPress?.(row);
  }

  function onChange(event: ChangeEvent<HTMLElement>) {
    const { row } = rowOf(event.target);
    if (row && event.target.matches('[data-selects-row]')) onToggle?.(row);
  }

  const longPress = useLongPress(
    onHold &&
      ((target) => {
        const { row } = rowOf(target);
        if (row) onHold(row);
      }),
  );

  function onContextMenu(event: MouseEvent) {
    longPress.onContextMenu(event);
    const { row } = rowOf(event.target);
    if (!row || !onMenu || event.isDefaultPrevented()) return;
    event.preventDefault();
    onMenu(row, { x: event.clientX, y: event.clientY });
  }

  function onFocus(event: FocusEvent) {
    const { index } = rowOf(event.target);
    if (index < 0) return;
    lastFocused.current = index;
    setFocusedId(ids[index]);
  }

  /** Whoever went on to another part of the page is not brought back when their row disappears. */
  function onBlur({ relatedTarget }: FocusEvent) {
    const page = list.scroller.current?.closest('[data-page]');
    if (relatedTarget && page?.contains(relatedTarget)) lastFocused.current = -1;
  }

  /** The row in which an event happened. Events from a dialog that a row has opened also arrive here, but belong to none. */
  function rowOf(target: EventTarget) {
    const closest = target instanceof Element ? target.closest<HTMLElement>('[data-row]') : null;
    const element = list.scroller.current?.contains(closest) ? closest : null;
    const index = Number(element?.dataset.row ?? -1);
    return { element, index, row: rows[index] };
  }

  return {
    ...list,
    /** The row that the Tab key reaches. */
    tabStop: focused < 0 ? startIndex : focused,
    handlers: {
      ...longPress,
      onScroll: list.onScroll,
      onClick,
      onChange,
      onContextMenu,
      onKeyDown,
      onFocus,
      onBlur,
    },
  };
}

/** In a card, a part takes the focus: a button must not contain others. */
function isRowItself(target: EventTarget, row: Element | null): boolean {
  return target === row || (target instanceof Element && target.matches('[data-takes-focus]'));
}

function isControl(target: EventTarget, row: Element | null): boolean {
  const control =
    target instanceof Element ? target.closest('a, button, input, label, select, textarea') : null;
  return control !== null && row?.contains(control) === true;
}
