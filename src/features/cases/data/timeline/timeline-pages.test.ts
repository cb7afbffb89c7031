/*
 * Drives `TimelinePages` with a fetch whose promises the test settles by hand, so that answers can
 * arrive late, out of order or not at all.
 */
import { expect, it } from 'vitest';
import type { TimelineEvent } from './timeline-event.ts';
import type { TimelinePage } from './timeline-page.ts';
import { type LoadedTimeline, TimelinePages } from './timeline-pages.ts';

const page = (id: string, next?: string): TimelinePage => ({
  events: [{ id, kind: 'note', at: 1, isOffline: false, isWaiting: false, data: {} } satisfies TimelineEvent],
  next,
});

it('keeps what was loaded over a failure, and drops the answer to an earlier question', async () => {
  const answers: { resolve: (page: TimelinePage) => void; reject: (error: Error) => void }[] = [];
  const asked: (string | undefined)[] = [];
  let shown: LoadedTimeline | undefined;
  const pages = new TimelinePages(
    (_kinds, cursor) => {
      asked.push(cursor);
      return new Promise((resolve, reject) => answers.push({ resolve, reject }));
    },
    (loaded) => {
      shown = loaded;
    },
  );
  const ids = () => shown?.events?.map(({ id }) => id);

  const old = pages.begin(new Set());
  const current = pages.begin(new Set(['note']));
  // The second question is answered first. The late answer to the first must not replace 'a'.
  answers[1]!.resolve(page('a', 'second'));
  answers[0]!.resolve(page('stale'));
  await Promise.all([old, current]);
  expect(ids()).toEqual(['a']);

  const more = pages.loadMore();
  // Ignored, as a page is already loading. Otherwise `answers[3]` would not be the retry below.
  void pages.loadMore();
  answers[2]!.reject(new Error('offline'));
  await more;
  expect(shown).toMatchObject({ isLoading: false, next: 'second', error: expect.any(Error) });

  // The failure kept 'a' and the cursor, so the retry asks for 'second' again and appends 'b'.
  const again = pages.retry();
  answers[3]!.resolve(page('b'));
  await again;
  expect(ids()).toEqual(['a', 'b']);
  expect(shown?.next).toBeUndefined();
  await pages.loadMore();
  // Four requests in all: the last `loadMore` had no next page and asked nothing.
  expect(asked).toEqual([undefined, undefined, 'second', 'second']);
});
