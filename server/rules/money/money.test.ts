/*
 * Tests the money rules through whole devices instead of calling the rules one by one. Each test
 * opens its own counter, puts rows in place with `stock` or `act`, and then reads the row back or
 * asks for the refusal. The first follows one cash session from its opening until after its count,
 * with a second device whose changes arrive late. The other two check that a change is refused: a
 * second void of a sale, and credit spent on another customer's repair.
 */
import { expect, it } from 'vitest';
import { newId } from '#core/data/new-id.ts';
import { cases } from '#core/db/tables/cases.ts';
import { cashSessions } from '#core/db/tables/cash-sessions.ts';
import { customers } from '#core/db/tables/customers.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { sales } from '#core/db/tables/sales.ts';
import { openCounter } from '../../testing/open-counter.ts';

const currency = 'DZD';
/**
 * `as const` keeps `cash` and `final` as literal types instead of plain strings.
 */
const cash = { currency, method: 'cash', type: 'final' } as const;

it('numbers a cash session and keeps its totals, also when money of it comes to light later', async () => {
  const counter = await openCounter();
  const sessionId = await counter.act((tx) =>
    tx.create(cashSessions, {
      number: '',
      openedBy: 'amel',
      openedAt: counter.now(),
      currency,
      openingFloat: 500,
    }),
  );
  expect((await counter.read(cashSessions, sessionId)).number).toBe('Z-000001');
  const receivedAt = counter.now();
  const ofSession = { receivedAt, cashSessionId: sessionId };
  // The callback returns the id of PAY-2, so `paymentId` names the card payment. That one carries
  // no `cashSessionId`, yet its 700 is expected in the totals of the session further down.
  const paymentId = await counter.act(async (tx) => {
    await tx.create(payments, { ...ofSession, ...cash, number: 'PAY-1', amount: 1000, stampDutyAmount: 10 });
    return tx.create(payments, {
      receivedAt,
      currency,
      number: 'PAY-2',
      amount: 700,
      method: 'card_tpe',
      type: 'final',
    });
  });
  // Spread after `cash` below, so that its `reversal` replaces the type `final`. In the other
  // order this would be an ordinary payment with a negative amount.
  const givenBack = { type: 'reversal', amount: -400, stampDutyAmount: -4 } as const;
  await counter.stock((shop) =>
    shop.create(payments, { ...ofSession, ...cash, ...givenBack, number: 'PAY-3' }),
  );
  const expenseId = await counter.act((tx) =>
    tx.create(expenses, {
      category: 'transport',
      amount: 200,
      currency,
      spentAt: receivedAt,
      cashSessionId: sessionId,
    }),
  );
  // The bench makes its changes offline, and sends them after the register was closed.
  const bench = counter.beside('karim');
  // The bench needs the payment and the expense before it can delete them, so it syncs once before
  // it makes its changes.
  await bench.device.sync('good');
  await bench.device.writer.delete(payments, paymentId, { reason: 'Erreur' });
  await bench.device.writer.delete(expenses, expenseId, {
    meta: { void: { reason: 'Doublon' } },
    rowChanges: { voidReason: 'Doublon' },
  });
  const closing = { status: 'closed', closedAt: counter.now(), countedCash: 900 } as const;
  await counter.act((tx) => tx.update(cashSessions, sessionId, closing, { meta: { action: 'close' } }));
  // Cash in is 1000 + 10 stamp duty = 1010, and cash out is 400 + 4 given back + 200 for the
  // expense = 604. With the float, 500 + 1010 - 604 = 906 is expected, and the 900 counted are 6
  // short. The totals by method leave out stamp duty and the expense: 1000 - 400 = 600.
  expect(await counter.read(cashSessions, sessionId)).toMatchObject({
    cashInTotal: 1010,
    cashOutTotal: 604,
    expectedCash: 906,
    difference: -6,
    stampDutyTotal: 6,
    totalsByMethod: '{"card_tpe":700,"cash":600}',
  });

  await bench.device.sync('good');
  await counter.device.sync('good');
  // Without the expense, cash out falls from 604 to 404 and the expected cash rises by the same
  // 200 to 1106. The deleted card payment takes its 700 out of the totals by method, but does not
  // touch the cash.
  expect(await counter.read(cashSessions, sessionId)).toMatchObject({
    cashOutTotal: 404,
    expectedCash: 1106,
    totalsByMethod: '{"cash":600}',
  });
  // The voided expense stays as a row with its reason, and is not marked as deleted.
  expect(await counter.read(expenses, expenseId)).toMatchObject({ deletedAt: null, voidReason: 'Doublon' });
});

it('takes the void of a sale once, from whichever device it comes first', async () => {
  const counter = await openCounter();
  const amounts = { subtotal: 900, total: 900, currency };
  const saleId = await counter.stock((shop) =>
    shop.create(sales, { number: 'VTE-1', ...amounts, soldAt: shop.now, status: 'voided' }),
  );
  // The sale is already voided in the stock, so this stands for the second device to send the
  // void.
  await counter.act((tx) => tx.update(sales, saleId, { status: 'voided' }, { meta: { action: 'void' } }));
  expect(await counter.refusal()).toBe('sale_already_voided');
});

it('pays no repair with what the shop holds for another customer', async () => {
  const counter = await openCounter();
  // Made up front, because both the stock and the later payment need the id of the repair.
  const caseId = newId(1);
  const richId = await counter.stock(async (shop) => {
    const richId = await shop.create(customers, { name: 'Zoubida Aït-Kaci' });
    const customerId = await shop.create(customers, { name: 'Amine Toumi' });
    await shop.create(payments, {
      ...cash,
      number: 'PAY-1',
      customerId: richId,
      amount: 900,
      receivedAt: shop.now,
    });
    const times = { receivedAt: shop.now, statusChangedAt: shop.now };
    const repair = { id: caseId, reference: 'MNT-1', trackingToken: 't', customerId, currency };
    await shop.create(cases, { ...repair, ...times });
    return richId;
  });
  // The amount is not the obstacle: 900 is held and 900 is spent. But the credit is that of
  // `richId`, while the repair belongs to the other customer.
  await counter.act(async (tx) => {
    const credit = {
      customerId: richId,
      caseId,
      amount: 900,
      method: 'customer_credit',
      type: 'partial',
    } as const;
    const paymentId = await tx.create(payments, { ...credit, number: 'PAY-2', currency, receivedAt: tx.now });
    await tx.create(paymentAllocations, { paymentId, caseId, amount: 900, kind: 'credit_applied' });
  });
  expect(await counter.refusal()).toBe('insufficient_credit');
});
