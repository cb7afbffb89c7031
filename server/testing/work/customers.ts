import { newId } from '#core/data/new-id.ts';
import { customers } from '#core/db/tables/customers.ts';
import { setFlags } from '#features/customers/data/customer-flags.ts';
import { createCustomerOnlineApi } from '#features/customers/data/customer-online-api.ts';
import type { PhoneInput } from '#features/customers/data/customer-phones.ts';
import { readCustomerProfile } from '#features/customers/data/customer-profile.ts';
import { createCustomer, updateCustomer } from '#features/customers/data/save-customer.ts';
import { simulatedAction } from '../simulated-action.ts';
import { hasServerRefused, offeredTo, one, type Work } from './work.ts';

const phoneOf = (news: number): PhoneInput => ({
  phone: `+213660${String(news).padStart(6, '0')}`,
  label: 'mobile',
  isPrimary: false,
  isWhatsapp: true,
});

const add: Work = ({ writer, news }) =>
  writer.transaction((tx) => createCustomer(tx, { name: String(news), phones: [phoneOf(news)] }));

/** Edits a customer in the form: corrects, adds or removes a phone number. */
const correct: Work = async ({ writer, database, random, news }) => {
  const customer = await one({ tx: database, random }, customers);
  const opened = customer && (await readCustomerProfile(database, customer, customer.id));
  if (!opened) return;
  const [first, ...others] = opened.phones;
  const added = phoneOf(news);
  const phones = random.pick([
    [...opened.phones, added],
    others,
    first ? [{ ...first, phone: added.phone }, ...others] : [added],
  ]);
  const typed = { ...opened, phones, email: `${news}@exemple.dz`, tags: [...opened.tags, `t${news}`] };
  await writer.transaction(updateCustomer, opened.id, typed, opened);
};

const flag: Work = async ({ writer, database, random, news }) => {
  const customer = await one({ tx: database, random }, customers);
  const flags = random.pick([
    { isVip: random.chance(0.5) },
    { blacklist: { reason: String(news) } },
    { blacklist: null },
  ]);
  if (customer) await writer.transaction(setFlags, customer.id, flags);
};

const change: Work = async ({ writer, database, random, news }) => {
  const customer = await one({ tx: database, random }, customers);
  const field = random.pick(['name', 'notes', 'city']);
  if (customer) await writer.update(customers, customer.id, { [field]: String(news) });
};

const remove: Work = async ({ writer, database, random }) => {
  const customer = random.chance(0.3) && (await one({ tx: database, random }, customers));
  if (customer) await writer.delete(customers, customer.id);
};

/** Merges two customers. Without an answer, people do not know whether it worked, and try again. */
const merge: Work = async ({ api, database, random, now }) => {
  const kept = await one({ tx: database, random }, customers);
  const twin = await one({ tx: database, random }, customers);
  if (!kept || !twin || kept.id === twin.id) return;
  const online = createCustomerOnlineApi(simulatedAction({ api, database }));
  const id = newId(now);
  const preview = await online.previewMerge(kept.id, twin.id);
  for (let press = 0; press < 3; press++) {
    const isAnswered = await online.merge(preview, new Map(), id).then(() => true, hasServerRefused);
    if (isAnswered) break;
  }
};

export const customerWork = [
  ...offeredTo(['customers.manage'], add, change, change, correct, correct, flag, remove),
  ...offeredTo(['customers.merge'], merge),
];
