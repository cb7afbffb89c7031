import { memo, useMemo } from 'react';
import { PageContext } from '#core/navigation/navigator.ts';
import { Kept, useContainer } from '#core/providers/react.tsx';
import { ErrorBoundary } from '../error-boundary.tsx';
import { appNavigatorProvider } from '../navigator.ts';
import type { Page } from '../view.ts';
import { FailedPage } from './failed-page.tsx';
import { Screen } from './screen.tsx';

interface OpenedPageProps {
  page: Page;
  shown: boolean;
  /** There is a page below to go back to. */
  canPop: boolean;
}

/** One page of a stack, from its opening until it leaves. What is below it stays as it was, out of sight. */
export const OpenedPage = memo(function OpenedPage({ page, shown, canPop }: OpenedPageProps) {
  const navigator = useContainer().read(appNavigatorProvider);
  const { id, url } = page;
  const scope = useMemo(
    () => ({ id, canPop, isShown: () => navigator.isShown(id) }),
    [id, canPop, navigator],
  );
  return (
    <PageContext value={scope}>
      <Kept shown={shown}>
        <ErrorBoundary instead={(error) => <FailedPage error={error} />}>
          <Screen url={url} extra={navigator.extraOf(id)} />
        </ErrorBoundary>
      </Kept>
    </PageContext>
  );
});
