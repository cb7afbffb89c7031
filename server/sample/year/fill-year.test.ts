/*
 * Fills a new store with 40 days of work in each test and checks the outcome with queries over
 * whole tables. The tests share just the shop and one fixed moment, and each closes the stores it
 * opened. They look at the figures and the state of the current day, at devices that return, and
 * at whether two runs agree.
 */
import { expect, it } from 'vitest';
import { integer, string } from '#core/db/column.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseStatusHistory } from '#core/db/tables/case-status-history.ts';
import { cases } from '#core/db/tables/cases.ts';
import { startOfDay } from '#core/time/day.ts';
import { HOUR } from '#core/time/durations.ts';
import { isMistypedImei } from '#features/cases/data/device/imei.ts';
import { shopRules } from '../../rules/index.ts';
import { openStore } from '../../store/open-store.ts';
import { wrongFigures } from '../../testing/checks/wrong-figures.ts';
import { fillYear } from './fill-year.ts';

const shop = {
  id: 'shop',
  branches: [{ id: 'centre' }, { id: 'east' }],
  staff: { owner: 'amel', technician: 'karim', cashier: 'nadia', manager: 'samir' },
};
/**
 * At 11:00 the shop has been open for two hours, so today has both finished and future moments.
 */
const now = startOfDay('2026-03-10') + 11 * HOUR;

async function filled() {
  const database = await openStore();
  await fillYear(database, shop, now, { days: 40 });
  return database;
}

it('leaves a shop whose figures are right and whose day is in full swing', async () => {
  const database = await filled();
  expect(await wrongFigures(database, shop.id, shopRules.rules)).toEqual([]);
  // In SQLite a comparison gives 1 or 0, so each sum counts the cases for which it holds.
  const today = await database.first(
    sql`SELECT sum(received_at >= ${startOfDay('2026-03-10')}) AS received, sum(status = 'ready_for_pickup') AS ready,
          sum(promised_at < ${now} AND closed_at IS NULL) AS late, sum(balance > 0) AS unpaid, max(received_at) AS latest
        FROM ${cases}`,
    { received: integer(), ready: integer(), late: integer(), unpaid: integer(), latest: integer() },
  );
  // One check on the smallest value covers all columns: a single count of zero fails the test.
  expect(Math.min(...Object.values(today!))).toBeGreaterThan(0);
  expect(today!.latest).toBeLessThanOrEqual(now);
  // Finds visits that were billed nothing although one of their devices has an amount to bill.
  const withoutItsPart = sql`SELECT k.id FROM ${caseCycles} k JOIN ${caseItems} i ON i.case_cycle_id = k.id
    WHERE i.billable_amount > 0 AND k.billed_total = 0`;
  expect(await database.first(withoutItsPart, pick(caseCycles, 'id'))).toBeUndefined();
  // The pattern matches an id with any character other than a digit, a to f in lower case, or a
  // hyphen.
  const malformed = sql`SELECT id FROM ${caseStatusHistory} WHERE id GLOB '*[^0-9a-f-]*'`;
  expect(await database.first(malformed, pick(caseStatusHistory, 'id'))).toBeUndefined();
  await database.close();
});

it('knows the devices that come back by their numbers', async () => {
  const database = await filled();
  const brought = await database.all(
    sql`SELECT serial_imei, count(DISTINCT model) AS models, count(DISTINCT customer_id) AS owners,
          count(DISTINCT case_id) AS visits
        FROM ${caseItems} JOIN ${cases} ON cases.id = case_id GROUP BY serial_imei`,
    { serialImei: string(), models: integer(), owners: integer(), visits: integer() },
  );
  expect(brought.filter(({ serialImei }) => isMistypedImei(serialImei))).toEqual([]);
  // A number shared by two customers, or seen on two models, would break the history of a device.
  expect(brought.every(({ models, owners }) => models === 1 && owners === 1)).toBe(true);
  // Without a device that came twice, the check above would pass without testing any return.
  expect(brought.some(({ visits }) => visits > 1)).toBe(true);
  await database.close();
});

it('makes the same shop every time', async () => {
  const one = await filled();
  const other = await filled();
  // A fixed order is needed, since the two lists are compared row by row.
  const all = sql`SELECT * FROM ${cases} ORDER BY reference`;
  expect(await one.all(all, cases)).toEqual(await other.all(all, cases));
  await Promise.all([one.close(), other.close()]);
});
