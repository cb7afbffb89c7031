/*
 * Checks which stored phone numbers findRecipients returns for a customer, and in which order,
 * when the main number is stored, has no row or is marked as wrong.
 */
import { expect, it } from 'vitest';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { someRow } from '#core/db/test-database.ts';
import { testWriter } from '#core/sync/test-writer.ts';
import { findRecipients } from './recipients.ts';

const [own, others] = ['+213555000009', '+213666000008'];

// In the first case the main number is stored second, so only the sorting can put it first.
it.each([
  ['the main one of several', own, [{ phone: others }, { phone: own }], [own, others]],
  ['the main one, whose row is still to come', own, [], [own]],
  ["none where theirs turned out to be a stranger's", own, [{ phone: own, flaggedWrongNumberAt: 1 }], []],
])('writes to a number of the customer: %s', async (_, primary, phones, expected) => {
  const { db } = testWriter();
  await db.batch(
    phones.map((phone, id) => someRow(customerPhones, { id: `${id}`, customerId: 'k', ...phone })),
  );
  expect(await findRecipients(db, 'k', primary)).toEqual(expected);
});
