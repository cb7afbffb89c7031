import { useLayoutEffect, useState } from 'react';
import type { Container, Live, Provider } from '#core/providers/index.ts';
import { useContainer } from '#core/providers/react.tsx';
import { appNavigatorProvider } from './navigator.ts';
import { readsOf } from './pages/screen.tsx';
import { mountedPages, type Opened, topOf } from './view.ts';

/** Whoever waits longer wonders whether they have touched it. */
const LONGEST_MS = 100;

/**
 * The open pages. A new one shows when its data are read, and is drawn once. Until then one sees the last page, which takes no
 * further presses.
 */
export function useOpened(): Opened {
  const container = useContainer();
  const navigator = container.read(appNavigatorProvider);
  const [opened, setOpened] = useState(navigator.opened);
  useLayoutEffect(() => {
    let shown = navigator.opened();
    let stopWaiting = () => {};
    const follow = () => {
      stopWaiting();
      const next = navigator.opened();
      stopWaiting = whenRead(container, newlyRead(container, shown, next), () => {
        shown = next;
        setOpened(next);
      });
    };
    follow();
    const end = navigator.subscribe(follow);
    return () => {
      end();
      stopWaiting();
    };
  }, [container, navigator]);
  return opened;
}

/** What the page on top reads, if it has just been opened. */
function newlyRead(container: Container, shown: Opened, next: Opened): readonly Provider<Live<unknown>>[] {
  const top = topOf(next.view);
  return top && !mountedPages(shown).some(({ id }) => id === top.id) ? readsOf(container, top.url) : [];
}

/** Calls `then` when all is read, or after a moment. Returns the function that calls it off. */
function whenRead(
  container: Container,
  reads: readonly Provider<Live<unknown>>[],
  then: () => void,
): () => void {
  const isRead = () => reads.every((provider) => container.read(provider).status !== 'loading');
  if (isRead()) {
    then();
    return () => {};
  }
  const waiting = new AbortController();
  const { signal } = waiting;
  const goOn = () => {
    waiting.abort();
    then();
  };
  const ignore = (press: Event) => {
    press.preventDefault();
    press.stopImmediatePropagation();
  };
  addEventListener('click', ignore, { capture: true, signal });
  const timer = setTimeout(goOn, LONGEST_MS);
  signal.addEventListener('abort', () => clearTimeout(timer));
  for (const provider of reads) {
    const end = container.subscribe(provider, () => isRead() && !signal.aborted && goOn());
    signal.addEventListener('abort', end);
  }
  return () => waiting.abort();
}
