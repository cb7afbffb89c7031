import type { Permission } from '#core/auth/permissions.ts';
import { newId } from '#core/data/new-id.ts';
import type { Row } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { payments } from '#core/db/tables/payments.ts';
import type { ServerMoney } from '#features/payments/data/corrections/server-money.ts';
import { deletePayment } from '#features/payments/data/delete-payment.ts';
import { recordCasePayment } from '#features/payments/data/index.ts';
import { canReverse, isOfWalkIn } from '#features/payments/data/reversal.ts';
import { worksIn } from '../../accounts/member.ts';
import { simulatedMoney } from '../simulated-money.ts';
import { asAction, hasServerRefused, type OpenShop, offeredTo, one, type Shop, type Work } from './work.ts';

async function deleteMistake(shop: OpenShop): Promise<void> {
  // The money is in the drawer of its branch. What somebody without a name paid for a sale only goes back with that sale.
  const isOffered = (payment: Row<typeof payments>) =>
    ['deposit', 'partial', 'final'].includes(payment.type) &&
    !payment.isReversed &&
    !isOfWalkIn(payment) &&
    (payment.branchId === null || worksIn(shop, payment.branchId));
  const payment = await one(shop, payments, isOffered);
  if (payment) await deletePayment(shop.tx, { id: payment.id, reason: 'Erreur de saisie' });
}

const pay: Work = async ({ writer, database, random, now, news }) => {
  const repair = await one({ tx: database, random }, cases);
  if (!repair) return;
  const method = random.pick(['cash', 'card_tpe', 'customer_credit']);
  // They say what it was for by themselves, also where nobody has agreed on a price yet.
  const type = random.pick(['deposit', 'partial', 'final']);
  const amount = type === 'final' && repair.balance > 0 ? repair.balance : news;
  const payment = { id: newId(now), caseId: repair.id, amount, method, type } as const;
  await writer.transaction((tx) => recordCasePayment(tx, payment));
};

type Ask = (money: ServerMoney, id: string, shop: Shop) => Promise<unknown>;

/** Corrects payments in every way that is possible. People who get no answer try again. */
const putRight: Work = async (shop) => {
  const { api, database, branchId, now } = shop;
  const money = simulatedMoney({ api, database, branchId: () => branchId });
  for (const ask of corrections) {
    const id = newId(now);
    for (let press = 0; press < 3; press++) {
      const isAnswered = await ask(money, id, shop).then(() => true, hasServerRefused);
      if (isAnswered) break;
    }
  }
};

const reason = 'Geste commercial';
const reference = '';
const note = '';

function having(permission: Permission, ask: Ask): Ask {
  return async (money, id, shop) => shop.permissions.has(permission) && ask(money, id, shop);
}

const owes = ({ balance }: Row<typeof cases>) => balance > 0;

const corrections: readonly Ask[] = [
  having('payments.create', async (money, id, { database, random, news }) => {
    const customer = await one({ tx: database, random }, customers);
    const payment = { amount: news, method: random.pick(['cash', 'cheque']), reference, note } as const;
    if (customer) await money.takeFromCustomer({ ...payment, customerId: customer.id }, id);
  }),
  having('payments.refund', async (money, id, { database, random }) => {
    const repair = await one({ tx: database, random }, cases, ({ paidTotal }) => paidTotal > 0);
    if (!repair) return;
    const { id: caseId, customerId, paidTotal } = repair;
    const amount = random.pick([paidTotal, 1]);
    await money.refund({ customerId, caseId, amount, method: 'cash', reason, reference }, id);
  }),
  having('payments.refund', async (money, id, { database, random }) => {
    const customer = await one({ tx: database, random }, customers, ({ creditCache }) => creditCache > 0);
    if (!customer) return;
    const refund = { caseId: null, amount: customer.creditCache, method: 'card_tpe' } as const;
    await money.refund({ ...refund, customerId: customer.id, reason, reference }, id);
  }),
  having('payments.write_off', async (money, id, { database, random }) => {
    const repair = await one({ tx: database, random }, cases, owes);
    if (repair) await money.writeOff(repair.id, repair.balance, reason, id);
  }),
  having('payments.write_off', async (money, id, { database, random }) => {
    const repair = await one({ tx: database, random }, cases, owes);
    if (repair) await money.writeOffAll(repair.customerId, reason, id);
  }),
  having('payments.reverse', async (money, id, { database, random }) => {
    const payment = await one({ tx: database, random }, payments, canReverse);
    if (payment) await money.reverse(payment.id, reason, id);
  }),
];

export const moneyWork = [
  ...offeredTo(['payments.create'], pay, pay),
  putRight,
  ...offeredTo(['payments.delete'], asAction(deleteMistake)),
];
