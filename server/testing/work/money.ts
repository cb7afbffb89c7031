import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { cashSessions } from '#core/db/tables/cash-sessions.ts';
import { customers } from '#core/db/tables/customers.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { currency, one, type Shop, type WorkKind } from './work.ts';

export const moneyWork: WorkKind = { actions: [pay, pay, deletePayment, runRegister, spend] };

async function pay(shop: Shop): Promise<void> {
  const { tx, random, now, news } = shop;
  const repair = await one(shop, cases);
  const customer =
    repair && (await tx.first(sql`SELECT * FROM ${customers} WHERE id = ${repair.customerId}`, customers));
  if (!customer) return;
  const { id: caseId, customerId } = repair;
  const method = random.pick(['cash', 'card_tpe', 'customer_credit']);
  const session = method === 'cash' && (await one(shop, cashSessions, ({ status }) => status === 'open'));
  const received = { receivedAt: now, ...(session && { cashSessionId: session.id }) };
  const money = { number: `PAY-${news}`, amount: news, currency, type: 'partial', method } as const;
  const paymentId = await tx.create(payments, { ...money, ...received, caseId, customerId });
  const amount = random.chance(0.8) ? news : Math.floor(news / 2);
  await tx.create(paymentAllocations, { paymentId, caseId, amount });
  const { paidTotal, balance } = repair;
  await tx.update(cases, caseId, { paidTotal: paidTotal + amount, balance: balance - amount });
  const { balanceCache, creditCache } = customer;
  const figures =
    method === 'customer_credit'
      ? { creditCache: creditCache - news }
      : { balanceCache: balanceCache - news };
  await tx.update(customers, customerId, { ...figures, lastPaymentAt: now });
}

async function deletePayment(shop: Shop): Promise<void> {
  const { tx, now } = shop;
  const payment = await one(shop, payments, ({ type, isReversed }) => type === 'partial' && !isReversed);
  if (!payment) return;
  await tx.delete(payments, payment.id, { reason: 'Erreur de saisie' });
  await tx.run(sql`UPDATE ${paymentAllocations} SET deleted_at = ${now} WHERE payment_id = ${payment.id}`);
}

async function runRegister(shop: Shop): Promise<void> {
  const { tx, now, news } = shop;
  const session = await one(shop, cashSessions, ({ status }) => status === 'open');
  if (!session) {
    await tx.create(cashSessions, {
      number: '',
      openedBy: 'amel',
      openedAt: now,
      currency,
      openingFloat: news,
    });
    return;
  }
  const count = { countedCash: news, expectedCash: 0, difference: news };
  const closing = { status: 'closed', closedAt: now, ...count };
  await tx.update(cashSessions, session.id, closing, { meta: { action: 'close' } });
}

async function spend(shop: Shop): Promise<void> {
  const { tx, random, now, news } = shop;
  const expense = random.chance(0.5) && (await one(shop, expenses, ({ voidedAt }) => voidedAt === null));
  if (expense) {
    const rowChanges = { voidedAt: now, voidReason: 'Doublon' };
    await tx.delete(expenses, expense.id, { meta: { void: { reason: 'Doublon' } }, rowChanges });
    return;
  }
  const session = await one(shop, cashSessions);
  const cost = { category: 'transport', amount: news, currency, spentAt: now } as const;
  await tx.create(expenses, { ...cost, cashSessionId: session?.id ?? null });
}
