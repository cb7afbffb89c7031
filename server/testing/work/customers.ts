import { customers } from '#core/db/tables/customers.ts';
import { one, type Shop, type WorkKind } from './work.ts';

export const customerWork: WorkKind = { edits: [add, change, change, change, remove] };

async function add({ tx, news }: Shop): Promise<void> {
  await tx.create(customers, { name: String(news) });
}

async function change(shop: Shop): Promise<void> {
  const customer = await one(shop, customers);
  const field = shop.random.pick(['name', 'notes', 'city']);
  if (customer) await shop.tx.update(customers, customer.id, { [field]: String(shop.news) });
}

async function remove(shop: Shop): Promise<void> {
  const customer = shop.random.chance(0.3) && (await one(shop, customers));
  if (customer) await shop.tx.delete(customers, customer.id);
}
