import { ApiError } from '#core/api/api-error.ts';
import { customers } from '#core/db/tables/customers.ts';
import { createCustomerOnlineApi } from '#features/customers/data/customer-online-api.ts';
import { offeredTo, one, type Work } from './work.ts';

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

/** Whoever gets no answer does not know whether it was done. */
const merge: Work = async ({ api, database, random }) => {
  const kept = await one({ tx: database, random }, customers);
  const twin = await one({ tx: database, random }, customers);
  if (!kept || !twin || kept.id === twin.id) return;
  const online = createCustomerOnlineApi(api);
  try {
    await online.merge(await online.previewMerge(kept.id, twin.id), new Map());
  } catch (error) {
    if (!(error instanceof ApiError)) throw error;
  }
};

export const customerWork = [
  ...offeredTo(['customers.manage'], add, change, change, change, change, remove),
  ...offeredTo(['customers.merge'], merge),
];
