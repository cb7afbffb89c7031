import { expect, it, vi } from 'vitest';
import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { syncSessionProvider } from '#core/auth/session.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { someRow } from '#core/db/test-database.ts';
import { Container, override } from '#core/providers/index.ts';
import { testShop } from '#core/sync/test-shop.ts';
import { printLoggerProvider } from './print-logger.ts';

it('counts a print while the server still thinks about the one before', async () => {
  const { db } = testShop();
  await db.run(someRow(cases, { id: 'c' }));
  const send = vi.fn(() => new Promise(() => {}));
  const device = new Container([
    override(appDatabaseProvider, () => db),
    override(syncSessionProvider, () => ({ tenantId: 'shop', userId: 'amel', branchId: undefined })),
    override(apiClientProvider, () => ({ send }) as never),
  ]);
  const logger = device.read(printLoggerProvider);
  const settings = { language: 'fr', bilingual: false } as const;
  const repair = { id: 'c', tenantId: 'shop' };
  void logger.recordCasePrint(repair, { type: 'item_label', size: '50x25', settings });
  await expect.poll(() => send).toHaveBeenCalledOnce();

  void logger.recordCasePrint(repair, { type: 'intake_receipt', size: '80mm', settings });
  const row = await db.first(sql`SELECT * FROM ${cases}`, pick(cases, 'printCounts'));
  expect(row?.printCounts).toBe('{"labels":1,"receipt":1}');
});
