/*
 * Feeds finished calls to `hearAnswer` in a container and checks the breadcrumbs it logs and the
 * update state it leaves. Each `device` has one container and one list of breadcrumbs, so
 * successive calls of `hear` build on each other and their order matters.
 */
import { expect, it } from 'vitest';
import { crashReporterProvider, noCrashReporter } from '#core/log/crash-reporter.ts';
import { Container, override } from '#core/providers/index.ts';
import { appUpdateProvider } from '#core/update/app-update.ts';
import { errorOfAnswer } from './api-error.ts';
import type { FinishedCall } from './exchange.ts';
import { hearAnswer } from './hear-answer.ts';

function device() {
  const logged: unknown[] = [];
  const reporter = {
    ...noCrashReporter,
    addBreadcrumb: (...crumb: unknown[]) => void logged.push(crumb),
  };
  const container = new Container([override(crashReporterProvider, () => reporter)]);
  // Without a status the call counts as unanswered and its error is made from 0 and an empty text.
  // 200 gives no error; 404 gives one with the code `refused_404`, unless `body` brings its own
  // code.
  const hear = (status?: number, body = {}, header = '') => {
    const headers = new Headers({ 'x-app-update': header });
    // The query must not reach the log, and `/api/v1/` lets an answer count as accepting the app's
    // version.
    const address = 'https://shop.example/api/v1/lookup?q=Amel';
    const answer = JSON.stringify({ code: `refused_${status}`, ...body });
    const error =
      status && status < 400 ? undefined : errorOfAnswer(status ?? 0, headers, status ? answer : '');
    const call: FinishedCall = { method: 'GET', address, milliseconds: 12, status, headers, error };
    hearAnswer(container, call);
    return container.read(appUpdateProvider);
  };
  return { hear, logged };
}

// An error below 500 is logged as info; from 500 on, or without a status, it is a warning.
it.each([
  [200, 'debug', 'http.response', {}],
  [404, 'info', 'http.error', { error: 'refused_404' }],
  [502, 'warning', 'http.error', { error: 'refused_502' }],
  [undefined, 'warning', 'http.error', { status: null }],
])('logs an answer of status %s', (status, level, event, fields) => {
  const { hear, logged } = device();
  hear(status);
  const path = 'https://shop.example/api/v1/lookup';
  expect(logged).toEqual([
    [event, expect.objectContaining({ method: 'GET', path, ms: 12, ...fields }), level],
  ]);
});

it('locks the app while the server refuses its version, and keeps what it said first of the new one', () => {
  const { hear, logged } = device();
  expect(hear(200, {}, 'no')).toEqual({ kind: 'none' });
  expect(hear(404, {}, ' Recommended ')).toEqual({ kind: 'recommended' });
  expect(hear(426)).toMatchObject({ kind: 'required' });
  const first = { min_version: '2.1.0', download_url: 'https://a.example' };
  // The 426 before it named neither version nor address, so these fill the gap, and the next
  // refusal's `3` does not replace them.
  hear(400, { code: 'app_version_unsupported', meta: first });
  hear(426, { code: 'app_update_required', meta: { min_version: '3', download_url: 'https://b.example' } });
  const required = { kind: 'required', minVersion: '2.1.0', downloadUrl: 'https://a.example' };
  // Nobody has answered.
  expect(hear()).toEqual(required);
  // Accepting the version ends the lock before the header is looked at, so the recommendation can
  // take its place.
  expect(hear(200, {}, 'recommended')).toEqual({ kind: 'recommended' });
  // Seven calls leave three events, since repeating a state logs nothing new.
  const events = logged.map((crumb) => (crumb as string[])[0]).filter((event) => event?.startsWith('app.'));
  expect(events).toEqual(['app.update_recommended', 'app.update_required', 'app.update_recommended']);
});
