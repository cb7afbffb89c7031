/*
 * Tests push notices on a phone and toasts beside the app. Both tests get their container from
 * `signedIn`, with in-memory messaging and toaster and an API client that records calls as method
 * and path. Subscribing starts the service under test; the test then feeds it through these
 * simulated parts and polls, because requests and toasts follow asynchronously.
 */
import { expect, it } from 'vitest';
import { apiClientProvider } from '#core/api/api-client-provider.ts';
import type { ApiRequest } from '#core/api/api-request.ts';
import { answerTo } from '#core/api/own-answer.ts';
import { sessionControllerProvider } from '#core/auth/session.ts';
import { someSession } from '#core/auth/some-session.ts';
import { pushMessagingProvider, toasterProvider } from '#core/device/capabilities.ts';
import { Container, override } from '#core/providers/index.ts';
import { notificationsPollEveryProvider } from '#features/notifications/data/unread-count.ts';
import { memoryPushMessaging } from '#platform/push-messaging.ts';
import { memoryToaster } from '#platform/toaster.ts';
import { appNavigatorProvider } from '../navigator.ts';
import { pushNoticesProvider } from './push-notices.ts';
import { toastsProvider } from './toasts.ts';

const id = '0197a000-0000-7000-8000-000000000001';
const link = { type: 'case', id };

/** A signed-in member with a simulated server. Records the requests, and the pages that were opened. */
function signedIn(answer: (path: string) => unknown = () => undefined) {
  const asked = [] as string[];
  const visited = [] as string[];
  const call = async <Answer>({ method = 'GET', path, read }: ApiRequest<Answer>) => {
    // Recorded before the answer is made, so a request counts even if reading its answer fails.
    asked.push(`${method} ${path}`);
    return answerTo({ read }, answer(path));
  };
  const messaging = memoryPushMessaging();
  const toaster = memoryToaster();
  const container = new Container([
    override(apiClientProvider, () => ({ call, send: call as never })),
    override(appNavigatorProvider, () => ({ go: (path: string) => visited.push(path) })),
    override(pushMessagingProvider, () => messaging),
    override(toasterProvider, () => toaster),
    override(notificationsPollEveryProvider, () => 5),
  ]);
  // A second call with the same id stands for a renewed session of the same member.
  const signIn = (userId: string) =>
    container.set(sessionControllerProvider, { status: 'signedIn', session: someSession({ id: userId }) });
  signIn('karim');
  return { container, messaging, toaster, asked, visited, signIn };
}

it('registers a phone once for each member and token, and opens what a notification is about', async () => {
  const { container, messaging, asked, visited, signIn } = signedIn();
  container.subscribe(pushNoticesProvider, () => {});
  // Compares the whole call, so a registration for another device would not be counted.
  const registered = () => asked.filter((call) => call === 'PUT /api/v1/devices/counter/push-token').length;
  await expect.poll(registered).toBe(1);
  // The same member with the same token must not add a request. The count goes from 1 to 2 through
  // the renewed token alone.
  signIn('karim');
  messaging.renewToken('another');
  await expect.poll(registered).toBe(2);
  signIn('nadia');
  await expect.poll(registered).toBe(3);

  // The slash in the id shows whether it is escaped: `n/1` has to reach the server as `n%2F1`, or
  // it would split the path.
  messaging.receive({ notification_id: 'n/1', title: 'Réparation', link: JSON.stringify(link) });
  expect(messaging.shown).toMatchObject([{ tag: 'n/1', title: 'Réparation' }]);
  messaging.open(messaging.shown[0]!.data);
  // Neither this id nor the text that is no JSON gives a page, so both lead to the list of
  // notifications. They carry no `notification_id`, so nothing is marked as read for them.
  messaging.open({ link: JSON.stringify({ type: 'case', id: '../../settings' }) });
  messaging.open({ link: 'no JSON' });
  expect(visited).toEqual([`/cases/${id}`, '/notifications', '/notifications']);
  expect(asked).toContain('POST /api/v1/notifications/n%2F1/read');
  await container.dispose();
});

it('shows what comes in beside the app, but for what was there before or is not wanted', async () => {
  // The simulated server reads this array at each request, so count and list change together:
  // first 1, and 3 after the push below.
  const notices = [{ id: 'old', category: 'mention' }];
  const { container, toaster, asked, visited } = signedIn((path) => {
    if (path.endsWith('/unread-count')) return { count: notices.length };
    if (path.endsWith('/preferences')) return { data: { low_stock: { push: { enabled: false } } } };
    return { data: notices.map((notice) => ({ ...notice, link, created_at: '2026-01-01T00:00:00Z' })) };
  });
  container.subscribe(toastsProvider, () => {});
  // Once the count is requested again, the existing notifications have been loaded.
  await expect.poll(() => asked.filter((call) => call.endsWith('/unread-count')).length).toBeGreaterThan(1);
  // `low_stock` has push turned off and stays quiet. `case_assigned` is missing from the
  // preferences, which counts as wanted, so one toast is expected for two arrivals.
  notices.push({ id: 'new', category: 'case_assigned' }, { id: 'quiet', category: 'low_stock' });
  await expect.poll(() => toaster.shown).toHaveLength(1);
  expect(toaster.shown.map(({ tag }) => tag)).toEqual(['new']);
  toaster.shown[0]!.onOpen();
  expect(visited).toEqual([`/cases/${id}`]);
  await container.dispose();
});
