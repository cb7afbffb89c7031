/*
 * Checks that the told price depends on when the message was sent and when each price was named,
 * and not on the highest version number. The same read runs before and after the message is
 * stored.
 */
import { expect, it } from 'vitest';
import { cases } from '#core/db/tables/cases.ts';
import { messages } from '#core/db/tables/messages.ts';
import { quoteVersions } from '#core/db/tables/quote-versions.ts';
import { someRow, testDatabase } from '#core/db/test-database.ts';
import { readToldPrices } from './told-prices.ts';

it('remembers the price that the customer was written, not the one that was set since', async () => {
  const db = testDatabase();
  const price = (version: number, createdAt: number, amount: number) =>
    someRow(quoteVersions, { id: `${version}`, caseId: 'c', caseItemId: 'a', version, createdAt, amount });
  await db.batch([
    someRow(cases, { id: 'c', status: 'inspected' }),
    price(1, 10, 20_000),
    price(2, 20, 22_500),
    price(3, 30, 27_500),
    // Whoever named it had not heard of the second yet.
    price(4, 15, 30_000),
  ]);
  const told = async () => [...(await readToldPrices(db, { tenantId: 'shop' }, 'c'))];
  // Without a sent message there is no moment to compare with, so no price counts as told.
  expect(await told()).toEqual([]);
  const sent = {
    caseId: 'c',
    event: 'quote_ready',
    channel: 'sms',
    transport: 'copy',
    status: 'sent',
  } as const;
  // Sent at 25, after the prices named at 10, 15 and 20 but before the one at 30. The latest of
  // those three is version 2 with 22,500, although version 4 has the higher number.
  await db.run(someRow(messages, { ...sent, id: 'm', sentAt: 25 }));
  expect(await told()).toEqual([['a', 22_500]]);
});
