import { sessionControllerProvider } from '#core/auth/session.ts';
import { sessionActionsProvider } from '#core/auth/session-controller.ts';
import type { Container } from '#core/providers/index.ts';
import { appNavigatorProvider } from '../navigator.ts';
import { prepareScreen } from '../pages/screen.tsx';
import { startingPath } from '../routes/redirects.ts';
import { topOf } from '../view.ts';
import { databaseOpeningProvider } from './database-gate.tsx';

/** Settles once it is known which page somebody sees first, and its screen is loaded. */
export async function firstPageLoaded(container: Container): Promise<void> {
  // Asked now, so that nobody sees a page for a moment before they read that the database cannot be opened.
  container.read(databaseOpeningProvider);
  await container.read(sessionActionsProvider).restored;
  // Usually they see the page that they ask for. Whether they may is still being read.
  if (container.read(sessionControllerProvider).status === 'signedIn')
    prepareScreen(container, location.pathname).catch(() => {});
  await prepareScreen(container, await firstPage(container));
}

function firstPage(container: Container): Promise<string> {
  const navigator = container.read(appNavigatorProvider);
  return new Promise((resolve) => {
    const look = () => {
      const url = topOf(navigator.opened().view)?.url;
      if (url === undefined || url === startingPath) return;
      end();
      resolve(url);
    };
    const end = navigator.subscribe(look);
    look();
  });
}
