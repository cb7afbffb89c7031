import { newId } from '#core/data/new-id.ts';
import { customers } from '#core/db/tables/customers.ts';
import { createCustomerOnlineApi } from '#features/customers/data/customer-online-api.ts';
import { simulatedAction } from '../simulated-action.ts';
import { isRefused, offeredTo, one, type Work } from './work.ts';

const add: Work = ({ writer, news }) => writer.create(customers, { name: String(news) });

const change: Work = async ({ writer, database, random, news }) => {
  const customer = await one({ tx: database, random }, customers);
  const field = random.pick(['name', 'notes', 'city']);
  if (customer) await writer.update(customers, customer.id, { [field]: String(news) });
};

const remove: Work = async ({ writer, database, random }) => {
  const customer = random.chance(0.3) && (await one({ tx: database, random }, customers));
  if (customer) await writer.delete(customers, customer.id);
};

/** Whoever gets no answer does not know whether it was done, and presses again. */
const merge: Work = async ({ api, database, random, now }) => {
  const kept = await one({ tx: database, random }, customers);
  const twin = await one({ tx: database, random }, customers);
  if (!kept || !twin || kept.id === twin.id) return;
  const online = createCustomerOnlineApi(simulatedAction({ api, database }));
  const id = newId(now);
  const preview = await online.previewMerge(kept.id, twin.id);
  for (let press = 0; press < 3; press++) {
    const isAnswered = await online.merge(preview, new Map(), id).then(() => true, isRefused);
    if (isAnswered) break;
  }
};

export const customerWork = [
  ...offeredTo(['customers.manage'], add, change, change, change, change, remove),
  ...offeredTo(['customers.merge'], merge),
];
