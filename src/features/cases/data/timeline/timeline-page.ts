import type { ApiClient } from '#core/api/api-client.ts';
import { url } from '#core/api/url.ts';
import { asObject, required } from '#core/data/json-fields.ts';
import { textOf } from '#core/data/json-values.ts';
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
  return api.call({ path, query: { 'types[]': [...kinds], cursor, limit: PAGE }, read: readPage });
}

function readPage(value: unknown): TimelinePage {
  const answer = asObject(value);
  const events = required(answer, 'data', 'list').map(readTimelineEvent);
  return { events: events.filter((event) => event !== undefined), next: textOf(answer.next_cursor) };
}
