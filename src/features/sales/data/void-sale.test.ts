/*
 * Records one sale before each test, partly on credit, and then tries to void it under different
 * clocks and settings. The rows read afterwards show whether stock, debt and payments are back
 * where they were before the sale. The rules about days are also checked by calling `voidLock` and
 * `canWriteOffSale` directly, without the database.
 */
import { beforeEach, expect, it } from 'vitest';
import type { Database } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { customers } from '#core/db/tables/customers.ts';
import { parts } from '#core/db/tables/parts.ts';
import { payments } from '#core/db/tables/payments.ts';
import { sales } from '#core/db/tables/sales.ts';
import { tenantSettings } from '#core/db/tables/tenant-settings.ts';
import { someRow } from '#core/db/test-database.ts';
import type { SyncWriter } from '#core/sync/sync-writer.ts';
import { testWriter } from '#core/sync/test-writer.ts';
import { defaultZone } from '#core/time/zone.ts';
import { CashRegisterClosed } from '#features/cash-register/data/index.ts';
import { someSale } from '../testing/some-sale.ts';
import { recordSale } from './record-sale.ts';
import { canWriteOffSale, SaleNotVoidable, voidLock, voidSale } from './void-sale.ts';

let db: Database;
let writer: SyncWriter;
/**
 * Shared with the writer: changing `time.now` moves the clock of later transactions.
 */
let time: { now: number };

/**
 * Months count from 0, so this is 31 March, 22:59 UTC. Two minutes later it is the next day in the
 * shop's zone but still 31 March in UTC, so a check by UTC days would fail the tests below.
 */
const justBeforeMidnight = Date.UTC(2026, 2, 31, 22, 59);
const settings = (values: object) =>
  db.run(someRow(tenantSettings, { id: 's', section: 's', values: JSON.stringify(values) }));
/**
 * The spaces around the reason are there on purpose: it must be stored as `Doublon`.
 */
const takeBack = () => writer.transaction(voidSale, { id: 's', reason: ' Doublon ', zone: defaultZone });

beforeEach(async () => {
  ({ db, writer, time } = testWriter({ now: justBeforeMidnight }));
  await db.batch([
    someRow(customers, { id: 'amel', name: 'Amel', balanceCache: 3000 }),
    someRow(parts, { id: 'cable', name: 'Câble', qtyCache: 5 }),
    someRow(parts, { id: 'gone', name: 'Coque', qtyCache: 5 }),
  ]);
  // Two lines of 2 × 1250 make 5000, of which 3000 is paid. Amel then owes 3000 + 2000 = 5000, and
  // 3 pieces of each part are left.
  const sale = someSale({
    customerId: 'amel',
    lines: ['cable', 'gone'].map((partId) => ({ partId, qty: 2, unitPrice: 1250 })),
    tenders: [
      { method: 'cash', amount: 2000 },
      { method: 'card_tpe', amount: 1000 },
    ],
  });
  await writer.transaction(recordSale, sale);
});

it('gives parts and money back once, also where a part is gone', async () => {
  await db.run(sql`UPDATE ${parts} SET deleted_at = 1 WHERE id = 'gone'`);
  await takeBack();
  // The second attempt comes before the rows are read, so they also prove that it changed nothing.
  // Given back twice, the cables would be 7 instead of 5.
  await expect(takeBack()).rejects.toThrow(SaleNotVoidable);
  expect(await db.first(sql`SELECT * FROM ${sales}`, sales)).toMatchObject({
    status: 'voided',
    voidedBy: 'amel',
    voidReason: 'Doublon',
  });
  expect(await db.first(sql`SELECT * FROM ${parts} WHERE id = 'cable'`, parts)).toMatchObject({
    qtyCache: 5,
  });
  expect(await db.first(sql`SELECT * FROM ${customers}`, customers)).toMatchObject({
    balanceCache: 3000,
    totalBilledCache: 0,
    totalPaidCache: 0,
  });
  // Sorted by falling amount, both payments come before their reversals, and -1000 comes before
  // -2000.
  expect(await db.all(sql`SELECT * FROM ${payments} ORDER BY amount DESC`, payments)).toMatchObject([
    { amount: 2000, isReversed: true },
    { amount: 1000, isReversed: true },
    { amount: -1000, type: 'reversal', method: 'card_tpe' },
    { amount: -2000, type: 'reversal', method: 'cash', reason: 'Doublon' },
  ]);
});

it('voids a sale on its own day at the shop, unless the shop says otherwise', async () => {
  time.now += 120_000;
  await expect(takeBack()).rejects.toThrow(SaleNotVoidable);
  // The sale and the clock stay as they are, so the setting alone makes the difference.
  await settings({ 'sales.void_same_day_only': false });
  await takeBack();
});

it('takes back or gives up a used device that was not paid, from the next day on', () => {
  const sale = { status: 'completed', soldAt: justBeforeMidnight, customerId: 'amel', owed: 900 } as const;
  const on = (now: number) => {
    const moment = { settings: {}, now, zone: defaultZone };
    return [voidLock({ ...sale, hasUsedDevice: true }, moment), canWriteOffSale(sale, moment)];
  };
  // The first value is the lock on voiding, undefined when there is none, and the second tells
  // whether the debt can be written off. After midnight the used device keeps the sale voidable,
  // and writing off becomes possible.
  expect(on(justBeforeMidnight)).toEqual([undefined, false]);
  expect(on(justBeforeMidnight + 120_000)).toEqual([undefined, true]);
});

it('gives no cash back while the register is closed, where the shop needs it open', async () => {
  // Set after the sale was recorded, since `recordSale` would otherwise have needed an open
  // register for its 2000 in cash.
  await settings({ 'cash.require_open_session': true });
  await expect(takeBack()).rejects.toThrow(CashRegisterClosed);
  expect(await db.first(sql`SELECT * FROM ${sales}`, sales)).toMatchObject({ status: 'completed' });
});
