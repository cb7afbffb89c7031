import { expect, it } from 'vitest';
import { cashSessions } from '#core/db/tables/cash-sessions.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import { payments } from '#core/db/tables/payments.ts';
import { sales } from '#core/db/tables/sales.ts';
import { openCounter } from '../../testing/open-counter.ts';

const currency = 'DZD';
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
  // Its technician is out of reach until the register is closed.
  const bench = counter.beside('karim');
  await bench.device.sync('good');
  await bench.device.writer.delete(payments, paymentId, { reason: 'Erreur' });
  await bench.device.writer.delete(expenses, expenseId, {
    meta: { void: { reason: 'Doublon' } },
    rowChanges: { voidReason: 'Doublon' },
  });
  const closing = { status: 'closed', closedAt: counter.now(), countedCash: 900 } as const;
  await counter.act((tx) => tx.update(cashSessions, sessionId, closing, { meta: { action: 'close' } }));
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
  expect(await counter.read(cashSessions, sessionId)).toMatchObject({
    cashOutTotal: 404,
    expectedCash: 1106,
    totalsByMethod: '{"cash":600}',
  });
  expect(await counter.read(expenses, expenseId)).toMatchObject({ deletedAt: null, voidReason: 'Doublon' });
});

it('takes the void of a sale once, from whichever device it comes first', async () => {
  const counter = await openCounter();
  const amounts = { subtotal: 900, total: 900, currency };
  const saleId = await counter.stock((shop) =>
    shop.create(sales, { number: 'VTE-1', ...amounts, soldAt: shop.now, status: 'voided' }),
  );
  await counter.act((tx) => tx.update(sales, saleId, { status: 'voided' }, { meta: { action: 'void' } }));
  expect(await counter.refusal()).toBe('sale_already_voided');
});
