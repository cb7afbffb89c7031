import { newId } from '#core/data/new-id.ts';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { cashSessions } from '#core/db/tables/cash-sessions.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { recordCasePayment } from '#features/payments/index.ts';
import { asAction, currency, type OpenShop, one, type Work } from './work.ts';

async function deletePayment(shop: OpenShop): Promise<void> {
  const { tx, now } = shop;
  const payment = await one(shop, payments, ({ type, isReversed }) => type === 'partial' && !isReversed);
  if (!payment) return;
  await tx.delete(payments, payment.id, { reason: 'Erreur de saisie' });
  await tx.run(sql`UPDATE ${paymentAllocations} SET deleted_at = ${now} WHERE payment_id = ${payment.id}`);
}

async function runRegister(shop: OpenShop): Promise<void> {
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

async function spend(shop: OpenShop): Promise<void> {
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

const pay: Work = async ({ writer, database, random, now, news }) => {
  const repair = await one({ tx: database, random }, cases);
  if (!repair) return;
  const method = random.pick(['cash', 'card_tpe', 'customer_credit']);
  const payment = { id: newId(now), caseId: repair.id, amount: news, method, type: 'partial' } as const;
  await writer.transaction((tx) => recordCasePayment(tx, payment, now));
};

export const moneyWork: readonly Work[] = [pay, pay, ...[deletePayment, runRegister, spend].map(asAction)];
