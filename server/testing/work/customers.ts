import { customers } from '#core/db/tables/customers.ts';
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

export const customerWork = offeredTo(['customers.manage'], add, change, change, change, change, remove);
