/*
 * Checks that a named period is worked out afresh when the accounts are requested, while picked
 * days are sent unchanged. The clock, sync and export service are replaced, and the requests are
 * collected in a list.
 */
import { expect, it } from 'vitest';
import { type ExportsApi, exportsApiProvider } from '#core/export/exports-api.ts';
import { Container, override } from '#core/providers/index.ts';
import { serverActionProvider } from '#core/sync/server-action.ts';
import { clockProvider } from '#core/time/clock.ts';
import { customPeriod, periodOf } from '#core/time/period.ts';
import { requestAccounts } from './request-accounts.ts';

it('asks for the present month on a page that was opened in the last year, but for picked days as they are', async () => {
  const asked: unknown[] = [];
  const container = new Container([
    override(clockProvider, () => () => Date.parse('2026-12-31T23:05:00Z')),
    override(serverActionProvider, () => ({ catchUp: async () => true }) as never),
    override(
      exportsApiProvider,
      () => ({ requestAccountingExport: async (request) => void asked.push(request) }) as ExportsApi,
    ),
  ]);
  // Ten minutes before the clock's time, when it is still December. The clock's 23:05 UTC already
  // counts as 1 January, so thisMonth must ask for that single day.
  const evening = Date.parse('2026-12-31T22:55:00Z');
  for (const period of [periodOf('thisMonth', evening), customPeriod('2026-12-01', '2026-12-31')])
    await requestAccounts(container, { period, format: 'xlsx' });
  expect(asked).toEqual([
    { from: '2027-01-01', to: '2027-01-01', format: 'xlsx' },
    { from: '2026-12-01', to: '2026-12-31', format: 'xlsx' },
  ]);
});
