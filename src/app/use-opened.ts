import { useState, useSyncExternalStore } from 'react';
import type { Container, LiveProvider } from '#core/providers/index.ts';
import { useContainer } from '#core/providers/react.tsx';
import { untilRead } from '#core/providers/until-read.ts';
import { shownPage } from '#core/ui/page/shown-page.ts';
import { appNavigatorProvider } from './navigator.ts';
import { readsOf } from './pages/screen.tsx';
import { type Opened, topOf } from './view.ts';

/**
 * The open pages. A new one shows when its data are read, and is drawn once. Until then one sees the last page, which takes no
 * further presses.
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
        const reading = untilRead(container, newlyRead(container, shown, next));
        if (!reading) return show();
        const now = new AbortController();
        waiting = now;
        addEventListener('click', ignore, { capture: true, signal: now.signal });
        void reading.then(() => {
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

/** What the page on top reads, unless one sees it already. A page that comes back has most of it still. */
function newlyRead(container: Container, shown: Opened, next: Opened): readonly LiveProvider<unknown>[] {
  const top = topOf(next.view);
  return top && top.id !== topOf(shown.view)?.id ? readsOf(container, top.url) : [];
}

function ignore(press: Event): void {
  // The navigation beside the page leads elsewhere at any time.
  if (!shownPage()?.contains(press.target as Node)) return;
  press.preventDefault();
  press.stopImmediatePropagation();
}
