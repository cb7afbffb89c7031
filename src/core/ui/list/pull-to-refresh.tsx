/*
 * Wraps scrolling content and runs `onRefresh` once a finger has pulled it far enough from its top
 * and lets go. The start of a touch is kept in `from`, each move updates `pulled`, and the end
 * compares that with `enough` before both are reset.
 */
import { mdiArrowDown } from '@mdi/js';
import { type ReactNode, type TouchEvent, useState } from 'react';
import { Spinner } from '../actions/spinner.tsx';
import { useAction } from '../actions/use-action.ts';
import { Icon } from '../icon.tsx';
import styles from './pull-to-refresh.module.css';

interface PullToRefreshProps {
  onRefresh: () => Promise<unknown>;
  /** The scrolling content, which fills the available height. */
  children: ReactNode;
}

/** How far a finger has to pull, in pixels. */
const enough = 80;

/**
 * Reloads when a finger pulls the content down from its top.
 *
 *     <PullToRefresh onRefresh={reloadNotifications}>…</PullToRefresh>
 */
export function PullToRefresh({ onRefresh, children }: PullToRefreshProps) {
  const refresh = useAction(onRefresh);
  const [from, setFrom] = useState<number>();
  const [pulled, setPulled] = useState(0);

  function letGo() {
    if (pulled >= enough) refresh.run();
    setFrom(undefined);
    setPulled(0);
  }

  // Stays at 80 while the refresh runs, although `pulled` is 0 again by then. A pull of 40 moves
  // the arrow 20 pixels at half opacity, and one of 200 counts as 80.
  const lowered = refresh.busy ? enough : Math.min(pulled, enough);
  return (
    <div
      className={styles.frame}
      onTouchStart={(event) => setFrom(isAtTop(event) ? touchOf(event) : undefined)}
      onTouchMove={(event) => from !== undefined && setPulled(Math.max(0, touchOf(event) - from))}
      onTouchEnd={letGo}
      onTouchCancel={letGo}
    >
      {children}
      {lowered > 0 && (
        <div
          className={styles.indicator}
          style={{ translate: `0 ${lowered / 2}px`, opacity: lowered / enough }}
          data-testid="pull-to-refresh"
        >
          {refresh.busy ? <Spinner /> : <Icon path={mdiArrowDown} />}
        </div>
      )}
    </div>
  );
}

const touchOf = (event: TouchEvent) => event.touches[0]?.clientY ?? 0;

/**
 * Walks up from the touched element to the frame. One scrolled element on the way is enough to say
 * no, since the finger then scrolls that element back.
 */
function isAtTop({ target, currentTarget }: TouchEvent): boolean {
  let element = target instanceof Element ? target : null;
  while (element && element !== currentTarget) {
    if (element.scrollTop > 0) return false;
    element = element.parentElement;
  }
  // Null if the walk never met the frame, as with a touch in a portal, whose events React also
  // passes on to here.
  return element !== null;
}
