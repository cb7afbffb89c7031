/*
 * Carries out actions on sales from one or two devices and checks that stock, payments, till and
 * customer balances still agree on the server and on the devices. The largest test sells one sale
 * for each ordered pair of steps, applies the pair to it and then syncs in a chosen order. The
 * other tests single out a void by somebody who lacks the latest news of a payment, and actions
 * that are refused and tried again. The table of steps and the function that makes the sales serve
 * both the pairs and the retries. The sales have to be synced to both devices before a step
 * touches them.
 */
import { expect, it } from 'vitest';
import { permissions } from '#core/auth/permissions.ts';
import { newId } from '#core/data/new-id.ts';
import { integer, money } from '#core/db/column.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { cashSessions } from '#core/db/tables/cash-sessions.ts';
import { customers } from '#core/db/tables/customers.ts';
import { parts } from '#core/db/tables/parts.ts';
import { payments } from '#core/db/tables/payments.ts';
import { sales } from '#core/db/tables/sales.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import { DAY } from '#core/time/durations.ts';
import { defaultZone } from '#core/time/zone.ts';
import { closeRegister, openRegister } from '#features/cash-register/data/sessions/run-register.ts';
import { createCustomerOnlineApi } from '#features/customers/data/customer-online-api.ts';
import { deletePayment } from '#features/payments/data/delete-payment.ts';
import { recordSale } from '#features/sales/data/record-sale.ts';
import { voidSale } from '#features/sales/data/void-sale.ts';
import { someSale } from '#features/sales/testing/some-sale.ts';
import { inShop } from '../in-shop.ts';
import { disagreements } from '../testing/checks/disagreements.ts';
import { miscountedStock } from '../testing/checks/miscounted-stock.ts';
import { misplacedCash } from '../testing/checks/misplaced-cash.ts';
import { unbalancedMoney } from '../testing/checks/unbalanced-money.ts';
import { type Counter, openCounter } from '../testing/open-counter.ts';
import { simulatedAction } from '../testing/simulated-action.ts';
import type { SimulatedDevice } from '../testing/simulated-device.ts';
import { simulatedMoney } from '../testing/simulated-money.ts';

const reason = 'Erreur de saisie';
const currency = 'DZD';

/**
 * What the steps need to act on one sale. Each sale has its own customer, duplicate and part, so
 * one pair cannot disturb the figures of another.
 */
interface Sold {
  readonly id: string;
  readonly customerId: string;
  /** A duplicate of the same customer. */
  readonly twinId: string;
  readonly partId: string;
  /**
   * The cash payment of 600. The card payment of 300 is not kept, as no step acts on it.
   */
  readonly cashId: string;
}

type Step = (device: SimulatedDevice, sold: Sold, shop: Counter) => Promise<unknown>;

/**
 * For the steps that call the server directly instead of leaving their change in the device's
 * database until the next sync.
 */
const online = (device: SimulatedDevice) => ({ api: device.api('good'), database: device.database });

/** All actions that affect the money or the stock of a sale, or its customer. */
const steps: Readonly<Record<string, Step>> = {
  // Written on the device alone, so the server hears of it only when that device syncs.
  void: ({ writer }, { id }) => writer.transaction(voidSale, { id, reason, zone: defaultZone }),
  'delete its cash': ({ writer }, { cashId: id }) => writer.transaction(deletePayment, { id, reason }),
  'take its cash back': (device, { cashId }) =>
    simulatedMoney(online(device)).reverse(cashId, reason, newId()),
  'collect its debt': (device, { customerId }) => {
    // The part of the sale that was left open: 1000 less the 900 paid.
    const debt = { customerId, amount: 100, method: 'cash', reference: '', note: '' } as const;
    return simulatedMoney(online(device)).takeFromCustomer(debt, newId());
  },
  'merge its customer': async (device, { customerId, twinId }) => {
    // The merge takes the preview as its input, so the preview has to be fetched first.
    const api = createCustomerOnlineApi(simulatedAction(online(device)));
    await api.merge(await api.previewMerge(twinId, customerId), new Map(), newId());
  },
  'retire its part': (_, { partId }, { server }) =>
    inShop(server, 'shop', (shop) => shop.update(parts, partId, { isActive: false })),
  'count the till': async ({ writer, database }) => {
    // Needs an open session in the device's own database. It opens a new one at the end, so that
    // the next pair to count the till finds one again.
    const open = await database.first(sql`SELECT * FROM ${cashSessions} WHERE status = 'open'`, cashSessions);
    const count = { sessionId: open!.id, countedCash: 0, note: 'Écart' };
    await writer.transaction(closeRegister, count);
    await writer.transaction(openRegister, { openingFloat: 0, currency });
  },
};

/**
 * The seven steps make 49 ordered pairs, among them each step followed by itself. Of these, 13
 * count the till.
 */
const names = Object.keys(steps);
const countsTill = (pair: readonly string[]) => pair.includes('count the till');
// Counting the till comes last, because the counted payments cannot be deleted afterwards.
const pairs = names
  .flatMap((first) => names.map((second) => [first, second] as const))
  .sort((one, other) => Number(countsTill(one)) - Number(countsTill(other)));

// The second column says who does the second step, the third whose changes reach the server first.
// In the last row the server hears of the steps in the reverse of the order in which they were
// done.
it.each([
  ['by one member', 'counter', 'counter'],
  ['by two members, the first heard first', 'bench', 'counter'],
  ['by two members, the second heard first', 'bench', 'bench'],
] as const)('keeps the books of a sale through any two steps %s', async (_, second, heardFirst) => {
  const counter = await openCounter();
  const members = { counter: counter.device, bench: counter.beside('karim').device };
  const devices = Object.values(members);
  // The step that counts the till would find no session without this.
  await counter.act((tx) => openRegister(tx, { openingFloat: 0, currency }));
  const sold = await sellAll(counter);
  // The sales are made in the order of the pairs, so the position of a sale leads back to its
  // pair.
  const pairOf = (saleId: string) => pairs[sold.findIndex(({ id }) => id === saleId)]!;
  // Both devices have to know all the sales before the steps begin.
  for (const device of devices) await device.sync('good');

  for (const [index, pair] of pairs.entries()) {
    for (const [step, device] of [
      [pair[0], members.counter],
      [pair[1], members[second]],
    ] as const) {
      await steps[step]!(device, sold[index]!, counter).catch((error: unknown) => {
        // The app refused with an explanation, and wrote nothing.
        if (!(error instanceof ExplainedError)) throw error;
      });
    }
  }
  // The chosen device goes first. The two rounds after it give each device the chance to send its
  // own changes and then hear what the server made of the other's.
  for (const device of [members[heardFirst], ...devices, ...devices]) await device.sync('good');

  const { database } = counter.server;
  expect(await miscountedStock(database, devices)).toEqual([]);
  expect(await unbalancedMoney(database)).toEqual([]);
  expect(await misplacedCash(database, () => null)).toEqual([]);
  expect(await disagreements(database, devices)).toEqual([]);
  // Sold goods are negative movements, so two cables sold give 2 pieces and a void brings that to
  // 0. The payments are summed in a subquery, because a join would count them once for each
  // movement.
  const left = await database.all(
    sql`SELECT s.id, s.status, -sum(m.qty) AS pieces,
          (SELECT coalesce(sum(amount), 0) FROM ${payments} WHERE sale_id = s.id AND deleted_at IS NULL) AS money
        FROM ${sales} s JOIN ${stockMovements} m ON m.batch_id = s.id GROUP BY s.id`,
    { ...pick(sales, 'id', 'status'), pieces: integer(), money: money() },
  );
  // Collects the sales that are neither wholly given back nor wholly as they were left.
  const halfVoided = left.filter(({ id, status, pieces, money }) => {
    const isVoided = pairOf(id).includes('void');
    const isGivenBack = status === 'voided' && pieces === 0 && money === 0;
    // Matches the two steps that remove the cash payment. Collecting the debt is not one of them
    // by its name.
    const lacksCash = pairOf(id).some((step) => step.includes('cash'));
    // The comparison with 900 is worked out first. Without its 600 in cash a sale keeps 300, or
    // 400 with the debt collected, and otherwise it has at least 900. Pairs that count the till
    // pass either way, since a counted payment may have been refused its deletion.
    const isPaid = countsTill(pairOf(id)) || lacksCash === money < 900;
    const isAsLeft = status === 'completed' && pieces === 2 && isPaid;
    return isVoided ? !isGivenBack : !isAsLeft;
  });
  // Shows the pair in place of the id, so a failure names the steps that led to it.
  expect(halfVoided.map(({ id, ...sale }) => ({ ...sale, pair: pairOf(id) }))).toEqual([]);
});

/** A customer pays 900 in cash at the counter, and the bench has heard of it. */
async function sellForCash({ openingFloat }: { openingFloat: number }) {
  const counter = await openCounter();
  const bench = counter.beside('karim');
  const sessionId = await counter.act((tx) => openRegister(tx, { openingFloat, currency }));
  const customerId = await counter.stock((shop) => shop.create(customers, { name: 'Amine Toumi' }));
  const paid = { lines: [{ unitPrice: 900 }], tenders: [{ method: 'cash', amount: 900 }] } as const;
  const sale = someSale({ id: newId(), customerId, ...paid });
  await counter.act((tx) => recordSale(tx, sale));
  await bench.device.sync('good');
  return { counter, bench, sessionId, customerId, sale };
}

// Whoever voids the sale sees no payment and so hands nothing out. The 900 stays in the till and
// becomes credit, which the negative balance shows as owed to the customer.
it('keeps as credit what nobody handed out, as whoever voided the sale had not heard of it', async () => {
  const { counter, bench, sessionId, customerId, sale } = await sellForCash({ openingFloat: 0 });
  // Removes the payment from this device alone, behind the back of the sync.
  await bench.device.database.run(sql`DELETE FROM ${payments}`);
  await bench.act((tx) => voidSale(tx, { id: sale.id, reason, zone: defaultZone }));
  await counter.device.sync('good');
  expect(await counter.read(customers, customerId)).toMatchObject({ creditCache: 900, balanceCache: -900 });
  await counter.act((tx) => closeRegister(tx, { sessionId, countedCash: 900 }));
  expect(await unbalancedMoney(counter.server.database)).toEqual([]);
});

// The second device still sees the cash payment and hands 900 back, while the counter has replaced
// it by a card payment. That refund has to count against the card payment, or the customer would
// keep another 900 as credit.
it('pays nobody twice whose payment was corrected, though whoever voided the sale had not heard of it', async () => {
  const { counter, bench, sessionId, customerId, sale } = await sellForCash({ openingFloat: 900 });
  const [mistake] = await counter.all(payments);
  await counter.act((tx) => deletePayment(tx, { id: mistake!.id, reason }));
  const byCard = { customerId, amount: 900, method: 'card_tpe', reference: '', note: '' } as const;
  await simulatedMoney(online(counter.device)).takeFromCustomer(byCard, newId());
  await bench.act((tx) => voidSale(tx, { id: sale.id, reason, zone: defaultZone }));
  await counter.device.sync('good');
  expect(await counter.read(customers, customerId)).toMatchObject({ creditCache: 0, balanceCache: 0 });
  // The till began with 900. The cash payment was deleted and 900 was handed out, which leaves 0.
  await counter.act((tx) => closeRegister(tx, { sessionId, countedCash: 0 }));
  expect((await counter.read(cashSessions, sessionId)).difference).toBe(0);
  expect(await unbalancedMoney(counter.server.database)).toEqual([]);
});

it('takes back on the next day what was refused on the day of the sale, as its goods and money have gone back', async () => {
  const counter = await openCounter();
  const { device: bench, refusal } = counter.beside('karim');
  const sold = await sellAll(counter);
  await counter.device.sync('good');
  await bench.sync('good');
  // The second member writes both actions while still allowed to, and loses the rights before they
  // are sent. The server therefore refuses what the device had already accepted.
  await steps.void!(bench, sold[0]!, counter);
  await steps['delete its cash']!(bench, sold[1]!, counter);
  const { member } = bench;
  const lost = ['sales.void', 'payments.delete'];
  const left = permissions.filter((permission) => !lost.includes(permission));
  bench.member = { ...member, isOwner: false, permissions: new Set(left) };
  await bench.sync('good');
  expect(await refusal()).toBe('permission_denied');
  // With the rights back, a retry can succeed, even though the day of the sale is over.
  bench.member = member;
  counter.pass(DAY);
  const refused = await bench.refused();
  // The first refused entry belongs to the void and the last to the deleted payment, in the order
  // in which they were written.
  expect(await bench.settle(refused[0]!, 'retry')).toBe(true);
  expect(await bench.settle(refused.at(-1)!, 'retry')).toBe(true);
  await counter.device.sync('good');
  expect((await counter.read(sales, sold[0]!.id)).status).toBe('voided');
  expect((await counter.read(payments, sold[1]!.cashId)).deletedAt).not.toBeNull();
});

/** For each pair, sells two cables of 500, of which 100 remain unpaid. */
async function sellAll(counter: Counter): Promise<Sold[]> {
  // The name of the pair becomes the name of its customers and part, so a row in a failed check
  // can be traced back to its steps.
  const sold = pairs.map((pair) => {
    const [id, customerId, twinId, partId] = [newId(), newId(), newId(), newId()];
    return { id, customerId, twinId, partId, name: pair.join() };
  });
  // Created on the server, so the device has to sync before it can sell the parts.
  await inShop(counter.server, 'shop', async (shop) => {
    for (const { customerId, twinId, partId, name } of sold) {
      await shop.create(customers, { id: customerId, name });
      await shop.create(customers, { id: twinId, name });
      await shop.create(parts, { id: partId, name, sellPrice: 500, buyPrice: 200 });
    }
  });
  const { device } = counter;
  await device.sync('good');
  const all: Sold[] = [];
  for (const { name, partId, ...ids } of sold) {
    const sale = someSale({
      ...ids,
      lines: [{ partId, name, qty: 2, unitPrice: 500 }],
      tenders: [
        { method: 'cash', amount: 600 },
        { method: 'card_tpe', amount: 300 },
      ],
    });
    await device.writer.transaction(recordSale, sale);
    // The sale gives its payments their ids, so the cash payment has to be looked up afterwards.
    const cash = sql`SELECT * FROM ${payments} WHERE sale_id = ${ids.id} AND method = 'cash'`;
    const { id: cashId } = (await device.database.first(cash, payments))!;
    all.push({ ...ids, partId, cashId });
  }
  return all;
}
