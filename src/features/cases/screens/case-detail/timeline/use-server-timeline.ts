import { useEffect, useState } from 'react';
import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { noteFailure } from '#core/log/note-failure.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { isOnlineProvider } from '#core/sync/sync-status.ts';
import type { CaseSummary } from '../../../data/case-summary.ts';
import type { TimelineKind } from '../../../data/timeline/timeline-event.ts';
import { fetchTimelinePage } from '../../../data/timeline/timeline-page.ts';
import { nothingLoaded, TimelinePages } from '../../../data/timeline/timeline-pages.ts';

/**
 * The history of a repair from the server. It is loaded anew when `size`, the number of events known here, changes.
 */
export function useServerTimeline(
  { id: caseId, demo }: CaseSummary,
  kinds: ReadonlySet<TimelineKind>,
  size: number,
) {
  const container = useContainer();
  const isAvailable = useWatch(isOnlineProvider) && !demo;
  const [loaded, setLoaded] = useState(nothingLoaded);
  const [pages] = useState(
    () =>
      new TimelinePages(async (wanted, cursor) => {
        try {
          return await fetchTimelinePage(container.read(apiClientProvider), {
            caseId,
            kinds: wanted,
            cursor,
          });
        } catch (error) {
          noteFailure(container, error);
          throw error;
        }
      }, setLoaded),
  );
  // biome-ignore lint/correctness/useExhaustiveDependencies: a repair to which more has happened has a longer history
  useEffect(() => {
    if (isAvailable) void pages.begin(kinds);
  }, [pages, isAvailable, kinds, size]);
  return { ...loaded, isAvailable, loadMore: pages.loadMore, retry: pages.retry };
}
