/*
 * Checks how typed or scanned text finds a document number, with both conditions evaluated in one
 * query. An exact match must satisfy both, a match in part only `hasNumber`.
 */
import { expect, it } from 'vitest';
import { integer } from './column.ts';
import { hasNumber, isNumber } from './number-search.ts';
import { sql } from './sql.ts';
import { testDatabase } from './test-database.ts';

// For example, `MNT41` becomes the pattern `MNT*-000041`, which also fits a number with a device
// code in the middle. `MNT-A3-41` becomes `MNT*-A3-000041`, which does not fit `MNT-000041`.
it.each([
  ['41', 'MNT-000041', 'exactly'],
  ['٤١', 'MNT-000041', 'exactly'],
  ['0041', 'MNT-000041', 'exactly'],
  ['41', 'MNT-000412', 'in part'],
  ['mnt-41', 'MNT-000041', 'exactly'],
  ['MNT 000041', 'MNT-000041', 'exactly'],
  ['MNT41', 'MNT-A3-000041', 'exactly'],
  ['MNT-A3-41', 'MNT-A3-000041', 'exactly'],
  ['MNT-A3-41', 'MNT-000041', 'not'],
  ['VTE-41', 'MNT-000041', 'not'],
  ['MNT-002378-1', 'MNT-002378', 'exactly'],
  [' \u2066MNT-002165-R1\u2069', 'MNT-002165', 'exactly'],
  ['MNT-002165-R1-2', 'MNT-002165', 'exactly'],
  ['mnt 2165 r1', 'MNT-002165', 'exactly'],
  ['N° 2165', 'MNT-002165', 'exactly'],
  ['MNT–002165', 'MNT-002165', 'exactly'],
  ['MNT-002', 'MNT-002165', 'in part'],
  ['0555 12 34 56', 'MNT-000056', 'not'],
  ['écran', 'MNT-000056', 'not'],
])('finds %s in %s: %s', async (search, number, expected) => {
  // The number itself takes the place of the column, so no table has to be filled.
  const column = sql`${number}`;
  const row = await testDatabase().first(
    sql`SELECT ${hasNumber(column, search)} AS has, ${isNumber(column, search) ?? 0} AS is_it`,
    { has: integer(), isIt: integer() },
  );
  expect(row).toEqual({ has: Number(expected !== 'not'), isIt: Number(expected === 'exactly') });
});
