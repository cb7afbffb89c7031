/*
 * Runs the opening and closing of a register against a test database, through the same writer
 * transactions that carry the checks. The cases cover repeated opening and closing, the tolerated
 * difference, cash taken during the count and a change of register scope. The adding up of counted
 * notes and coins is tested on its own.
 */
import { beforeEach, expect, it } from 'vitest';
import type { Database } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { cashSessions } from '#core/db/tables/cash-sessions.ts';
import { payments } from '#core/db/tables/payments.ts';
import { tenantSettings } from '#core/db/tables/tenant-settings.ts';
import { someRow } from '#core/db/test-database.ts';
import type { SyncWriter } from '#core/sync/sync-writer.ts';
import { testWriter } from '#core/sync/test-writer.ts';
import { readCount, worthOf } from './notes-and-coins.ts';
import {
  CashSessionAlreadyOpen,
  CashSessionNotOpen,
  closeRegister,
  DifferenceUnexplained,
  openRegister,
} from './run-register.ts';

let db: Database;
let writer: SyncWriter;

beforeEach(() => {
  ({ db, writer } = testWriter({ branchId: 'centre' }));
});

const open = () => writer.transaction((tx) => openRegister(tx, { openingFloat: 5000, currency: 'DZD' }));
/**
 * The default note is blank and is trimmed to null, so it explains nothing. The zero pieces of
 * 1000 are dropped before the count is stored.
 */
const close = (sessionId: string, countedCash: number, note = ' ') =>
  writer.transaction((tx) =>
    closeRegister(tx, { sessionId, countedCash, note, count: { 5000: 1, 1000: 0 } }),
  );
const set = (settings: object) =>
  db.run(someRow(tenantSettings, { id: 'cash', values: JSON.stringify(settings) }));

it('opens a register once and closes it once', async () => {
  const sessionId = await open();
  await expect(open()).rejects.toThrow(CashSessionAlreadyOpen);
  await close(sessionId, 5000);
  await expect(close(sessionId, 5000)).rejects.toThrow(CashSessionNotOpen);
  const session = await db.first(sql`SELECT * FROM ${cashSessions}`, cashSessions);
  expect(session).toMatchObject({ status: 'closed', closedBy: 'amel', difference: 0, branchId: 'centre' });
  expect(readCount(session!.denominations)).toEqual([{ value: 5000, pieces: 1 }]);
});

// With 5000 expected, 5201 and 4799 are both 201 off and refused, while 4800 is exactly 200 off
// and passes. The refusals are thrown before the update, so the session is still open for the last
// call.
it('asks why more is missing than the shop tolerates', async () => {
  await set({ 'cash.difference_note_threshold': 200 });
  const sessionId = await open();
  await expect(close(sessionId, 5201)).rejects.toThrow(DifferenceUnexplained);
  await expect(close(sessionId, 4799)).rejects.toThrow(DifferenceUnexplained);
  await close(sessionId, 4800);
});

it('asks again where a colleague has taken cash since the count was compared', async () => {
  const sessionId = await open();
  await db.run(
    someRow(payments, { id: 'p', cashSessionId: sessionId, method: 'cash', type: 'final', amount: 3000 }),
  );
  // The note keeps the missing 3100 (4900 counted against 8000) from being refused as unexplained.
  const closing = { sessionId, countedCash: 4900, note: 'Il manque un peu' };
  const closeHaving = (expected_cash: number) =>
    writer.transaction((tx) => closeRegister(tx, { ...closing, seen: { expected_cash } }));
  // The payment has raised the expected cash from 5000 to 8000, so the 5000 seen earlier no longer
  // holds.
  await expect(closeHaving(5000)).rejects.toThrow('ChangedMeanwhile(expected_cash)');
  await closeHaving(8000);
});

it.each([
  ['branch', 'device'],
  ['device', 'branch'],
])('closes the register of a %s also once each %s has one, before the next is opened', async (then, now) => {
  await set({ 'cash.session_scope': then });
  const sessionId = await open();
  await db.run(sql`UPDATE ${tenantSettings} SET "values" = ${JSON.stringify({ 'cash.session_scope': now })}`);
  // The open session is still found after the change of scope, because `ofRegister` matches
  // sessions without a device as well as those of this device.
  await expect(open()).rejects.toThrow(CashSessionAlreadyOpen);
  await close(sessionId, 5000);
  await open();
});

// The first count is 3 × 200000 + 2 × 1000 = 602000. A missing number counts as no pieces, but one
// unreadable number makes the whole total invalid.
it.each([
  [{ 200000: 3, 1000: 2 }, 602_000],
  [{ 200000: undefined }, 0],
  [{ 200000: 1, 1000: 'invalid' }, 'invalid'],
] as const)('adds up %j', (count, worth) => {
  expect(worthOf(count)).toBe(worth);
});
