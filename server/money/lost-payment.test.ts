/*
 * Checks what a device believes about a payment when the line fails at different moments: after
 * the server booked it, before it was sent, or while syncing fails. The tests start from a fresh
 * shop and counter, pay through the server money provider, and ask amountInDoubt for the sum whose
 * fate is open. A sync that gets through settles the doubt, so the order of cutting the line,
 * syncing and asking matters.
 */
import type { ServerResponse } from 'node:http';
import { expect, it } from 'vitest';
import { ServerNeeded } from '#core/api/server-needed.ts';
import { newId } from '#core/data/new-id.ts';
import { customers } from '#core/db/tables/customers.ts';
import { syncEngineProvider, syncWriterProvider } from '#core/sync/sync-providers.ts';
import { amountInDoubt, BookedAfterAll } from '#features/payments/data/corrections/lost-answer.ts';
import {
  type CustomerPayment,
  serverMoneyProvider,
} from '#features/payments/data/corrections/server-money.ts';
import { hurry } from '../testing/hurry.ts';
import { minute, testShop } from '../testing/test-shop.ts';

const payment = { amount: 5000, method: 'cash', reference: '', note: '' } as const;

const failingSync = (path: string) =>
  path.includes('/sync/')
    ? (response: ServerResponse) => response.writeHead(500).end('{"code":"server_error"}')
    : undefined;

/** A counter with a customer that the server knows. */
async function openCounter() {
  const shop = await testShop();
  const counter = shop.newDevice();
  await shop.signIn(counter, 'owner');
  const addCustomer = (name: string) =>
    counter.read(syncWriterProvider).transaction((tx) => tx.create(customers, { name }));
  const customerId = await addCustomer('Amine');
  const sync = () => counter.read(syncEngineProvider).requestSync();
  await sync();
  // Makes a new id on each call, so a second pay is another payment and not a repeat of the first.
  const pay = (more: Partial<CustomerPayment> = {}) =>
    counter.read(serverMoneyProvider).takeFromCustomer({ customerId, ...payment, ...more }, newId());
  const inDoubt = () => amountInDoubt(counter, customerId);
  hurry(10);
  return { shop, counter, addCustomer, sync, pay, inDoubt };
}

it('is in doubt about a payment whose answer was lost until the server can be asked', async () => {
  const { shop, sync, pay, inDoubt } = await openCounter();
  expect(await inDoubt()).toBeUndefined();

  await shop.withoutAnswers(pay);
  await shop.behind(failingSync, async () => expect(await inDoubt()).toBe(5000));
  shop.cutLine();
  await sync();
  expect(await inDoubt()).toBe(5000);
  // The first round syncs over a working line and clears the doubt; the second cuts the line again
  // to show that it does not come back.
  for (const isCut of [false, true]) {
    shop.cutLine(isCut);
    await sync();
    expect(await inDoubt()).toBeUndefined();
  }
});

it('is in no doubt about a payment that the server never got', async () => {
  const { shop, addCustomer, sync, pay, inDoubt } = await openCounter();
  shop.cutLine();
  await expect(pay()).rejects.toThrow(ServerNeeded);
  await sync();
  // Without an answer the device cannot tell a payment that never arrived from one that was
  // booked, so it counts the 5000 as open.
  expect(await inDoubt()).toBe(5000);
  shop.pass(2 * minute);
  for (const isCut of [false, true]) {
    shop.cutLine(isCut);
    await sync();
  }
  expect(await inDoubt()).toBeUndefined();

  // What waits here goes first, so the payment was not even sent.
  await addCustomer('Nadia');
  // The line is still cut from the last round of the loop above.
  await expect(pay()).rejects.toThrow(ServerNeeded);
  expect(await inDoubt()).toBeUndefined();
});

it('takes money again only once it knows what became of the first try', async () => {
  const { shop, pay } = await openCounter();
  await shop.withoutAnswers(pay);
  // While the sync fails the first try stays open, so the card payment is refused; once it works,
  // the device learns of the booking.
  await shop.behind(failingSync, () => expect(pay({ method: 'card_tpe' })).rejects.toThrow(ServerNeeded));
  await expect(pay({ method: 'card_tpe' })).rejects.toThrow(BookedAfterAll);
});
