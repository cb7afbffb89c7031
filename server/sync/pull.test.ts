/*
 * Runs a counter, and in some tests a second device beside it, against one server, and checks what
 * they hold while pages of changes come in. The first test calls the page function directly and
 * adds up what a device would know after each page. The others make changes in the middle of a
 * sync, so that the arriving page does not contain them yet, and compare the totals on the device
 * with sums worked out by hand. Where a test syncs again, the totals must then match what the
 * server accepted.
 */
import { expect, it } from 'vitest';
import { newId } from '#core/data/new-id.ts';
import type { Row } from '#core/db/table.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { parts } from '#core/db/tables/parts.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { setExtraFees } from '#features/cases/data/edits/edit-prices.ts';
import { saveIntake } from '#features/cases/data/intake/save-intake.ts';
import { recordCustomerDecision } from '#features/cases/data/workflow/record-decision.ts';
import { saveDiagnosis } from '#features/cases/data/workflow/save-diagnosis.ts';
import { deletePayment } from '#features/payments/data/delete-payment.ts';
import { recordCasePayment } from '#features/payments/data/index.ts';
import { recordSale } from '#features/sales/data/record-sale.ts';
import { someSale } from '#features/sales/testing/some-sale.ts';
import { owner } from '../testing/history.ts';
import { openCounter } from '../testing/open-counter.ts';
import { openShop } from '../testing/papers/open-shop.ts';
import { pullPage } from './pull.ts';

it('never leaves a device with half of a repair, wherever the line breaks', async () => {
  const { act, all, stock, server } = await openCounter();
  for (const phone of ['+213550123456', '+213550123457', '+213550123458']) {
    const devices = [{ problem: 'Écran' }, { problem: 'Batterie' }];
    const intake = { id: newId(), customer: { name: 'Amine', phone }, devices, priority: 'normal' } as const;
    await act((tx) => saveIntake(tx, intake, { currency: 'DZD', isOffline: false }));
  }
  const items = await all(caseItems);
  // What changed later comes later.
  await stock(async (shop) => {
    // Gives the devices newer versions than their repairs. Sorted by version alone, a repair would
    // then arrive pages before its devices, and only the rest that is added to a page can bring
    // them together.
    for (const { id } of items) await shop.update(caseItems, id, { diagnosis: 'Oxydé' });
  });
  const known = { cases: new Set(), items: new Set() };
  let since: string | undefined;
  for (let more = true; more; ) {
    const {
      changes,
      next_cursor: next,
      has_more: hasMore,
    } = await pullPage(server.database, owner, { since, limit: 2 });
    // A page has no list for a table without changes, hence the empty fallback. The sets also
    // absorb rows that come twice, once as the rest of a page and later in their own turn.
    for (const { id } of changes.cases ?? []) known.cases.add(id);
    for (const { id } of changes.case_items ?? []) known.items.add(id);
    // Checked inside the loop, because the line may break after any page. A sum at the end alone
    // would also be right if half repairs had been completed later.
    expect(known.items.size).toBe(2 * known.cases.size);
    [since, more] = [next, hasMore];
  }
  expect(known.items.size).toBe(6);
});

/**
 * The ids are fixed here because the cases in the table below refer to them before their test has
 * run.
 */
const caseId = newId();
const depositId = newId();
const pay = (tx: SyncTransaction, amount = 4000, id = newId()) =>
  recordCasePayment(tx, { id, caseId, amount, method: 'card_tpe', type: 'partial' });
const charge = (tx: SyncTransaction, amount: number) =>
  setExtraFees(tx, caseId, [{ id: newId(), type: 'other', label: 'Film', amount }]);

// The sums start from a price of 9000. The deposit of 500 leaves 8500, and the bench then adds a
// fee of 500 and takes 1000, which leaves 8000. A further payment of 4000 gives 4000, both before
// and after it is sent.
it.each([
  { what: 'a payment', work: (tx: SyncTransaction) => pay(tx), known: 4000, settled: 4000 },
  {
    what: 'a deleted payment',
    // Without the deposit of 500, the 8000 rise to 8500.
    work: (tx: SyncTransaction) => deletePayment(tx, { id: depositId, reason: 'Erreur' }),
    known: 8500,
    settled: 8500,
  },
  {
    what: 'a fee',
    // Until the next sync the repair counts only its own fee: 9000 + 200 - 500 - 1000 = 7700,
    // while the customer's balance stays at the 8000 of the page. Afterwards both fees count,
    // which gives 8000 + 200 = 8200.
    work: (tx: SyncTransaction) => charge(tx, 200),
    known: 7700,
    account: 8000,
    settled: 8200,
  },
  {
    what: 'a payment that is refused later',
    // The refused step takes the payment and the sale of one piece with it, as they share a
    // transaction. The balance returns to 8000, and 5 - 2 = 3 pieces remain instead of 2.
    work: async (tx: SyncTransaction) => {
      await pay(tx);
      await tx.transition(cases, caseId, 'pending');
    },
    known: 4000,
    settled: 8000,
    qty: 3,
  },
])('counts $what that a page lacks', async ({ work, known, account = known, settled, qty = 2 }) => {
  const counter = await openCounter();
  const bench = counter.beside('karim');
  const customer = { name: 'Amine', phone: '+213550123456' };
  const intake = { id: caseId, customer, devices: [{ problem: 'Écran' }], priority: 'normal' } as const;
  const partId = await counter.stock((shop) => shop.create(parts, { name: 'Câble' }));
  await counter.act(async (tx) => {
    await saveIntake(tx, intake, { currency: 'DZD', isOffline: false });
    await tx.create(stockMovements, { partId, type: 'purchase', qty: 5, occurredAt: tx.now });
  });
  const [{ id: itemId }] = (await counter.all(caseItems)) as [Row<typeof caseItems>];
  const found = { itemId, diagnosis: 'Dalle', proposedRepair: '', laborPrice: 0, proposedPrice: 9000 };
  const entry = { ...found, notRepairable: false, notRepairableReason: '' };
  await counter.act((tx) => saveDiagnosis(tx, { caseId, entries: [entry], canSetPrice: true }));
  await counter.act((tx) => recordCustomerDecision(tx, { caseId, entries: [{ itemId, isAccepted: true }] }));
  // A price of 0 lets the sale move stock without adding an amount.
  const sell = (tx: SyncTransaction, pieces: number) =>
    recordSale(tx, someSale({ id: newId(), lines: [{ partId, unitPrice: 0, qty: pieces }] }));
  await counter.act((tx) => pay(tx, 500, depositId));
  await bench.sync();
  await bench.act(async (tx) => {
    await charge(tx, 500);
    await pay(tx, 1000);
    await sell(tx, 2);
  });

  // The work is done while the sync is under way, so the page that arrives knows the bench's
  // changes but not these.
  await counter.device.sync('good', () =>
    counter.device.writer.transaction(async (tx) => {
      await sell(tx, 1);
      await work(tx);
    }),
  );
  const { balance, customerId } = await counter.read(cases, caseId);
  expect(balance).toBe(known);
  expect(await counter.read(customers, customerId)).toMatchObject({ balanceCache: account });
  expect(await counter.read(parts, partId)).toMatchObject({ qtyCache: 2 });

  // Sends what the page lacked. From here on the server's answer decides, not the device's own
  // sums.
  await counter.sync();
  expect(await counter.read(cases, caseId)).toMatchObject({ balance: settled });
  expect(await counter.read(customers, customerId)).toMatchObject({ balanceCache: settled });
  expect(await counter.read(parts, partId)).toMatchObject({ qtyCache: qty });
});

it('lets no deposit pay another repair when a page arrives before it is sent', async () => {
  const { counter, customerId, ...shop } = await openShop();
  const [owed, begun] = [await shop.repair(5000), await shop.register()];
  const bench = counter.beside('karim');
  await bench.sync();
  const payment = { method: 'card_tpe', type: 'partial' } as const;
  await bench.act((tx) => recordCasePayment(tx, { ...payment, id: newId(), caseId: owed, amount: 100_000 }));
  const deposit = { ...payment, id: newId(), caseId: begun, amount: 300_000 };
  await counter.device.sync('good', () => counter.device.writer.transaction(recordCasePayment, deposit));
  // The bench's payment leaves a debt of 400,000. The deposit of 300,000 lowers the balance to
  // 100,000 but not the debt, since it belongs to the other repair.
  const known = { debtTotal: 400_000, balanceCache: 100_000, creditCache: 0 };
  expect(await counter.read(customers, customerId)).toMatchObject(known);
});
