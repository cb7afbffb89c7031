/*
 * Checks that the server stores a sale under the moment it was made, even if the device's clock is
 * wrong or its messages are long under way. The tests set how far the clock is ahead and let time
 * pass while a message travels. They note the right time just before each sale and compare it with
 * the row in the server's database after a sync.
 */
import { expect, it } from 'vitest';
import { newId } from '#core/data/new-id.ts';
import { sql } from '#core/db/sql.ts';
import { sales } from '#core/db/tables/sales.ts';
import { HOUR, MINUTE } from '#core/time/durations.ts';
import { recordSale } from '#features/sales/data/record-sale.ts';
import { someSale } from '#features/sales/testing/some-sale.ts';
import { openCounter } from '../testing/open-counter.ts';

it.each([
  ['a line that is silent for a minute', MINUTE, 0],
  ['a night', 13 * HOUR, 0],
  ['a night, with a clock that is two hours ahead', 13 * HOUR, 2 * HOUR],
])('dates a sale rightly whichever message of the sync waits: %s', async (_, pause, ahead) => {
  const { device, server, now, pass } = await openCounter();
  await device.sync('good');
  device.ahead = ahead;
  // Delays a different message in each round. The count starts at infinity so that the first round
  // runs, and is then taken from the sync itself: with three messages, rounds 0, 1 and 2 run and
  // the loop ends.
  for (let wait = 0, messages = Number.POSITIVE_INFINITY; wait < messages; wait++) {
    await device.restart();
    await device.lookAtClock();
    const sale = someSale({ id: newId(), tenders: [{ method: 'cash', amount: 500 }] });
    const soldAt = now();
    await device.writer.transaction(recordSale, sale);
    messages = 0;
    // Set only after the sale is written, so that message 0 is the first one sent after it.
    device.underWay = () => {
      if (messages++ === wait) pass(pause);
    };
    await device.sync('good');
    const taken = await server.database.first(sql`SELECT * FROM ${sales} WHERE id = ${sale.id}`, sales);
    // A quarter of a minute is less than the shortest pause, so a pause that slipped into the date
    // would fail.
    expect(Math.abs(taken!.soldAt - soldAt), `message ${wait}`).toBeLessThan(MINUTE / 4);
  }
});

// The last value is the greatest error allowed. A right clock gets 1000, far less than the 12 000
// each message takes, so the delay must not shift its sales. A wrong clock gets 15 000, which
// leaves room for one message's delay but not for two.
it.each([
  ['right', 0, 1000],
  ['two hours ahead', 2 * HOUR, MINUTE / 4],
])('dates sales rightly on a line that is always slow, with a clock that is %s', async (_, ahead, most) => {
  const { device, server, now, pass } = await openCounter();
  device.ahead = ahead;
  device.underWay = () => pass(12_000);
  await device.sync('good');
  for (let day = 0; day < 2; day++) {
    const sale = someSale({ id: newId(), tenders: [{ method: 'cash', amount: 500 }] });
    const soldAt = now();
    await device.writer.transaction(recordSale, sale);
    await device.sync('good');
    const taken = await server.database.first(sql`SELECT * FROM ${sales} WHERE id = ${sale.id}`, sales);
    expect(Math.abs(taken!.soldAt - soldAt)).toBeLessThan(most);
  }
});
