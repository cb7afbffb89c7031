import type { ApiClient } from '#core/api/api-client.ts';
import { url } from '#core/api/url.ts';
import { objectOf } from '#core/data/json-values.ts';
import { readTimelineEvent, type TimelineEvent, type TimelineKind } from './timeline-event.ts';

const PAGE = 25;

export interface TimelinePage {
  /** Newest first. */
  readonly events: readonly TimelineEvent[];
  /** Where the next page begins. Undefined on the last page. */
  readonly next: string | undefined;
}

interface TimelineQuery {
  readonly caseId: string;
  /** An empty set stands for all kinds. */
  readonly kinds: ReadonlySet<TimelineKind>;
  readonly cursor: string | undefined;
}

/** Asks the server for a page of the history. Only the server has all of it. */
export async function fetchTimelinePage(
  api: Pick<ApiClient, 'call'>,
  { caseId, kinds, cursor }: TimelineQuery,
): Promise<TimelinePage> {
  const path = url`/api/v1/cases/${caseId}/timeline`;
  const answer = await api.call({ path, query: { 'types[]': [...kinds], cursor, limit: PAGE } });
  const { data, next_cursor: next } = objectOf(answer);
  return {
    events: Array.isArray(data) ? data.map(readTimelineEvent).filter((event) => event !== undefined) : [],
    next: typeof next === 'string' ? next : undefined,
  };
}
