import { useState, useSyncExternalStore } from 'react';
import type { Container } from '#core/providers/index.ts';
import { useContainer } from '#core/providers/react.tsx';
import { shownPage } from '#core/ui/page/shown-page.ts';
import { appNavigatorProvider } from './navigator.ts';
import { untilReady } from './pages/screen.tsx';
import { type Opened, topOf } from './view.ts';

/**
 * The open pages. A new one shows when it is loaded and its data are read, and is drawn once. Until then one sees the last
 * page, which takes no further presses.
 */
export function useOpened(): Opened {
  const container = useContainer();
  const [pages] = useState(() => pagesInSight(container));
  return useSyncExternalStore(pages.subscribe, pages.opened);
}

function pagesInSight(container: Container) {
  const navigator = container.read(appNavigatorProvider);
  let shown = navigator.opened();
  return {
    opened: () => shown,
    subscribe(changed: () => void): () => void {
      let waiting = new AbortController();
      const follow = () => {
        waiting.abort();
        const next = navigator.opened();
        const show = () => {
          shown = next;
          changed();
        };
        const ready = untilReadyToFollow(container, shown, next);
        if (!ready) return show();
        const now = new AbortController();
        waiting = now;
        addEventListener('click', ignore, { capture: true, signal: now.signal });
        void ready.then(() => {
          if (now.signal.aborted) return;
          now.abort();
          show();
        });
      };
      follow();
      const end = navigator.subscribe(follow);
      return () => {
        end();
        waiting.abort();
      };
    },
  };
}

function untilReadyToFollow(container: Container, shown: Opened, next: Opened): Promise<void> | undefined {
  const top = topOf(next.view);
  const isOpen = top?.id === topOf(shown.view)?.id;
  // The lock covers the shop at once, and what comes before the shop gives way at once.
  const staysInShop = shown.view.stack.length > 0 && next.view.stack.length > 0;
  return top && !isOpen && staysInShop ? untilReady(container, top.url) : undefined;
}

function ignore(press: Event): void {
  // The navigation beside the page leads elsewhere at any time.
  if (!shownPage()?.contains(press.target as Node)) return;
  press.preventDefault();
  press.stopImmediatePropagation();
}
