import { expect, it } from 'vitest';
import { newId } from '#core/data/new-id.ts';
import { customers } from '#core/db/tables/customers.ts';
import { syncEngineProvider, syncWriterProvider } from '#core/sync/sync-providers.ts';
import { amountInDoubt } from '#features/payments/data/corrections/lost-answer.ts';
import { serverMoneyProvider } from '#features/payments/data/corrections/server-money.ts';
import { testShop } from '../testing/test-shop.ts';

it('is in doubt about a payment whose answer was lost until the server can be asked', async () => {
  const shop = await testShop();
  const counter = shop.newDevice();
  await shop.signIn(counter, 'owner');
  const customerId = await counter
    .read(syncWriterProvider)
    .transaction((tx) => tx.create(customers, { name: 'Amine' }));
  const sync = () => counter.read(syncEngineProvider).requestSync();
  await sync();
  expect(await amountInDoubt(counter, customerId)).toBeUndefined();

  const payment = { customerId, amount: 5000, method: 'cash', reference: '', note: '' } as const;
  await shop.withoutAnswers(() => counter.read(serverMoneyProvider).takeFromCustomer(payment, newId()));
  shop.cutLine();
  await sync();
  expect(await amountInDoubt(counter, customerId)).toBe(5000);
  for (const isCut of [false, true]) {
    shop.cutLine(isCut);
    await sync();
    expect(await amountInDoubt(counter, customerId)).toBeUndefined();
  }
});
