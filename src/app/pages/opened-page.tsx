/*
 * Draws one page of the stack: its scope goes down through the context, Kept hides it while it is
 * not shown, and an error thrown while drawing the screen puts a FailedPage in its place. The
 * boundary stands inside both the context and Kept, so a failed page replaces only its own screen,
 * still has the page's scope, and is hidden along with the page.
 */
import { memo, useMemo } from 'react';
import { PageContext } from '#core/navigation/navigator.ts';
import { Kept, useContainer } from '#core/providers/react.tsx';
import { ErrorBoundary } from '../error-boundary.tsx';
import { appNavigatorProvider } from '../navigator.ts';
import type { Page } from '../view.ts';
import { FailedPage } from './failed-page.tsx';
import { KeptScroll } from './kept-scroll.ts';
import { Screen } from './screen.tsx';

interface OpenedPageProps {
  page: Page;
  shown: boolean;
  /** Whether there is a page below to return to. */
  canPop: boolean;
}

/** One open page. Pages below it stay mounted but hidden. */
export const OpenedPage = memo(function OpenedPage({ page, shown, canPop }: OpenedPageProps) {
  const navigator = useContainer().read(appNavigatorProvider);
  const { id, url } = page;
  // A new context value redraws everything that reads it, so the scope stays the same object until
  // the id, `canPop` or the navigator changes. `shown` is not part of it: `isShown` asks the
  // navigator at the moment of the call, so it gives the current answer even though the scope is
  // old.
  const scope = useMemo(
    () => ({ id, canPop, isShown: () => navigator.isShown(id) }),
    [id, canPop, navigator],
  );
  return (
    <PageContext value={scope}>
      <Kept shown={shown}>
        <KeptScroll />
        <ErrorBoundary instead={(error) => <FailedPage error={error} />}>
          <Screen url={url} extra={navigator.extraOf(id)} />
        </ErrorBoundary>
      </Kept>
    </PageContext>
  );
});
