/*
 * Gives the crash reporter a fake `fetch`, and checks what it would send. The fake reads the three
 * JSON lines of the envelope and puts the address and the event into `sent`. It does so while
 * `captureError` still runs, so the tests can look at `sent` at once, without awaiting anything.
 * The last test covers the addresses with which no reporter is made.
 */
import { expect, it, vi } from 'vitest';
import { Container, override } from '#core/providers/index.ts';
import { appLoggerProvider } from './app-logger.ts';
import { crashReporterProvider, noCrashReporter } from './crash-reporter.ts';
import { startCrashReporting } from './start-crash-reporting.ts';

const build = { environment: 'prod', release: 'tolvan_ix@2.3.0+41', buildNumber: '41' };

/**
 * Makes a new reporter for each call, since breadcrumbs, context and the last failure live inside
 * it and would carry over to the next test.
 */
function reporting() {
  const sent: { url: string; event: Record<string, unknown> }[] = [];
  const reporter = startCrashReporting({
    ...build,
    address: ' https://key@crashes.example/eu/7 ',
    fetch: async (url, init) => {
      const [header, item, event] = String(init?.body)
        .split('\n')
        .map((line) => JSON.parse(line));
      // The reporter swallows whatever this function rejects with. If an expectation fails here,
      // it shows only as an entry that `sent` lacks.
      expect(item).toEqual({ type: 'event' });
      expect(header.event_id).toBe(event.event_id);
      sent.push({ url: String(url), event });
      // Every sending fails after it was noted, so the tests also show that this does not reach
      // the caller.
      throw new TypeError('fetch failed');
    },
  });
  return { reporter, sent };
}

it('reports an error with what led to it, and nothing personal', () => {
  const { reporter, sent } = reporting();
  const logger = new Container([override(crashReporterProvider, () => reporter)]).read(appLoggerProvider);
  reporter.setContext({ tenantId: 't1', userId: 'u1' });
  logger.warning('http.error', { phone: '0550123456', url: 'https://shop.example/lookup?q=Amel' });
  const error = new RangeError('No customer amel@shop.dz');
  // Written by hand, so that the frames are known. The first line has no address and gives no
  // frame; the other two come out in reverse, the outermost first.
  error.stack = `RangeError: No customer amel@shop.dz
    at async open (http://127.0.0.1:4401/assets/index.js:3:14)
    at http://127.0.0.1:4401/assets/index.js:1:2`;
  reporter.captureError(error, 'unhandledrejection');
  // Describes the same exception as the call before, so nothing more is sent.
  reporter.captureError(error, 'unhandledrejection');

  expect(sent).toHaveLength(1);
  expect(sent[0]).toMatchObject({
    url: 'https://crashes.example/eu/api/7/envelope/?sentry_version=7&sentry_key=key',
    event: {
      event_id: expect.stringMatching(/^[0-9a-f]{32}$/),
      environment: 'prod',
      release: 'tolvan_ix@2.3.0+41',
      dist: '41',
      user: { id: 'u1', data: { tenant_id: 't1' } },
      tags: { tenant_id: 't1' },
      exception: {
        values: [
          {
            type: 'RangeError',
            value: 'No customer [email]',
            mechanism: { type: 'unhandledrejection', handled: false },
            stacktrace: {
              frames: [
                { filename: 'app:///assets/index.js', lineno: 1, colno: 2 },
                { function: 'async open', filename: 'app:///assets/index.js', lineno: 3, colno: 14 },
              ],
            },
          },
        ],
      },
      breadcrumbs: {
        values: [
          {
            category: 'http',
            message: 'http.error',
            level: 'warning',
            data: { phone: '[redacted]', url: 'https://shop.example/lookup' },
          },
        ],
      },
    },
  });
});

it('forgets who was signed in', () => {
  const { reporter, sent } = reporting();
  reporter.setContext({ tenantId: 't1', userId: 'u1' });
  // Replaces the whole context. `tags` is then undefined, which JSON leaves out.
  reporter.setContext({});
  reporter.captureError('odd');
  expect(sent[0]?.event).not.toHaveProperty('user');
  expect(sent[0]?.event).not.toHaveProperty('tags');
});

it('stays off without an address that it can use', () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue();
  expect(startCrashReporting({ ...build, address: ' ' })).toBe(noCrashReporter);
  expect(warn).not.toHaveBeenCalled();
  // Without a scheme this is no URL. Unlike a blank address, which simply means off, it is worth a
  // warning.
  expect(startCrashReporting({ ...build, address: 'crashes.example' })).toBe(noCrashReporter);
  expect(warn).toHaveBeenCalledWith(expect.stringMatching(/^Crash reporting off: /));
});
