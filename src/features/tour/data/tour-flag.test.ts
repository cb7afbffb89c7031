/*
 * Checks when the guided tour is offered and how its completion reaches the server. Each test gets
 * a test database and a fake server whose profile can be changed along the way, so one device can
 * go offline and come back.
 */
import { expect, it } from 'vitest';
import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { ApiError } from '#core/api/api-error.ts';
import type { ApiRequest } from '#core/api/api-request.ts';
import { answerTo } from '#core/api/own-answer.ts';
import { sessionControllerProvider } from '#core/auth/session.ts';
import { someSession } from '#core/auth/some-session.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { testDatabase } from '#core/db/test-database.ts';
import { Container, override } from '#core/providers/index.ts';
import { tourFlagProvider } from './tour-flag.ts';

/** A device with a signed-in member, and the server's answer to `GET /me`. Undefined means that no answer arrives. */
function device(profile?: unknown) {
  // Shared with the test, which changes `profile` to cut or restore the connection. `told` counts
  // the PATCH requests that got through; those made offline throw before they are counted.
  const server = { profile, told: 0 };
  const call = async <Answer>({ method = 'GET', read }: ApiRequest<Answer>) => {
    if (!server.profile) throw new ApiError('network', 'network_error');
    if (method === 'PATCH') server.told += 1;
    return answerTo({ read }, server.profile);
  };
  const container = new Container([
    override(appDatabaseProvider, testDatabase),
    override(apiClientProvider, () => ({ call, send: call as never })),
  ]);
  container.set(sessionControllerProvider, { status: 'signedIn', session: someSession() });
  // The flag exists only for a signed-in member, so the session has to be set before this read.
  return { server, flag: container.read(tourFlagProvider)! };
}

const finished = { tour_completed_at: '2026-03-01T09:00:00Z' };

it.each([
  ['a new member', { user: { tour_completed_at: null } }, true],
  ['whoever has had it', { user: finished, tenant: {} }, false],
  ['whoever has had it, by an older answer', { data: { user: finished } }, false],
  ['whoever has had it, by the oldest one', { data: finished }, false],
  ['nobody while the server is out of reach', undefined, false],
])('shows the tour to %s', async (_, profile, isShown) => {
  expect(await device(profile).flag.shouldShow()).toBe(isShown);
});

it('asks again where no answer came, and tells the server later what it could not be told', async () => {
  const { server, flag } = device();
  expect(await flag.shouldShow()).toBe(false);
  // A profile without `tour_completed_at` counts as not having had the tour, just like null.
  server.profile = { user: {} };
  expect(await flag.shouldShow()).toBe(true);

  // The completion is stored as pending although the request fails. The next `shouldShow`
  // therefore answers false from the device and sends the request in the background, which is why
  // the count is polled.
  server.profile = undefined;
  await flag.markCompleted();
  server.profile = { user: {} };
  expect(await flag.shouldShow()).toBe(false);
  await expect.poll(() => server.told).toBe(1);
  expect(await flag.shouldShow()).toBe(false);
  expect(server.told).toBe(1);
});
