import { newId } from '#core/data/new-id.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import { defaultZone } from '#core/time/zone.ts';
import {
  changeExpense,
  recordExpense,
  voidExpense,
} from '#features/cash-register/data/expenses/record-expense.ts';
import { openCashSessionId, placeOf } from '#features/cash-register/data/index.ts';
import { closeRegister, openRegister } from '#features/cash-register/data/sessions/run-register.ts';
import { asAction, currency, type OpenShop, offeredTo, one } from './work.ts';

/** Opens the cash register, or counts and closes it. */
async function runRegister(shop: OpenShop): Promise<void> {
  const isOpen = (await openCashSessionId(shop.tx, placeOf(shop.tx))) !== null;
  await (isOpen ? countRegister(shop) : openUp(shop));
}

async function openUp({ tx, news }: OpenShop): Promise<void> {
  await openRegister(tx, { openingFloat: news, currency });
}

async function countRegister({ tx, news }: OpenShop): Promise<void> {
  const sessionId = await openCashSessionId(tx, placeOf(tx));
  if (sessionId) await closeRegister(tx, { sessionId, countedCash: news, note: 'Écart' });
}

async function spend({ tx, random, now, news }: OpenShop): Promise<void> {
  const cost = { category: 'transport', amount: news, method: random.pick(['cash', 'cheque']) } as const;
  await recordExpense(tx, { ...cost, id: newId(now), currency, note: 'Taxi' });
}

async function correctExpense(shop: OpenShop): Promise<void> {
  const { tx, random, news } = shop;
  const expense = await one(shop, expenses, ({ voidedAt }) => voidedAt === null);
  if (!expense) return;
  const { id } = expense;
  if (random.chance(0.5)) return voidExpense(tx, { id, reason: 'Doublon' });
  const changes = { amount: news, method: random.pick(['cash', 'cheque']) } as const;
  return changeExpense(tx, id, changes, defaultZone);
}

export const cashWork = [
  ...offeredTo(['cash.manage'], asAction(runRegister)),
  ...offeredTo(['expenses.manage'], asAction(spend), asAction(correctExpense)),
];

export const morningWork = offeredTo(['cash.manage'], asAction(openUp));
export const eveningWork = offeredTo(['cash.manage'], asAction(countRegister));
