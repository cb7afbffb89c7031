/*
 * Tries a table of actions as members of five default roles and one made-up role, and compares who
 * gets through with the roles that the table names. openShop writes one shop with the rows that
 * the actions refer to, and small builders put the operations together as a device would send
 * them. The main test pushes each action once for each role through pushOperations. All attempts
 * share that one shop, so its database is wrapped to undo each transaction, and no attempt sees
 * what another has done. A shorter second test starts without those rows and changes a device that
 * does not exist.
 */
import { expect, it } from 'vitest';
import type { Permission } from '#core/auth/permissions.ts';
import { newId } from '#core/data/new-id.ts';
import type { Database, Transaction } from '#core/db/database.ts';
import type { SyncedTable } from '#core/db/table.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseNotes } from '#core/db/tables/case-notes.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { cases } from '#core/db/tables/cases.ts';
import { cashSessions } from '#core/db/tables/cash-sessions.ts';
import { customers } from '#core/db/tables/customers.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import { parts } from '#core/db/tables/parts.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { quoteVersions } from '#core/db/tables/quote-versions.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { sales } from '#core/db/tables/sales.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { insert } from '#core/db/write.ts';
import type { WireRow } from '#core/sync/wire.ts';
import type { Member } from '../../accounts/member.ts';
import { defaultRoles } from '../../accounts/new-shop/default-roles.ts';
import { changeSettings } from '../../store/change-settings.ts';
import { deviceMembers } from '../../store/server-tables.ts';
import { openCounter } from '../../testing/open-counter.ts';
import { pushOperations } from '../push.ts';

/**
 * The order counts. The test collects the roles that get through in this order and compares lists,
 * so the roles in each row of the table have to follow it too. The helper is named in no row: its
 * three rights alone are not enough for any of these actions, not even for a new buy price,
 * although it holds parts.manage.
 */
const staff = ['receptionist', 'technician', 'cashier', 'stock_keeper', 'helper', 'owner'] as const;
type Role = (typeof staff)[number];

/** A role with three rights that usually come together with others. */
const helper: readonly Permission[] = ['cases.create', 'sales.create', 'parts.manage'];

/**
 * In percent. The sale with a discount of 80 on 1,000 comes to 8 %, which is within the 10 of the
 * receptionist and beyond the 5 of the cashier. The other roles have no entry and so no limit of
 * their own.
 */
const limits: Partial<Record<Role, number>> = { receptionist: 10, cashier: 5 };

/**
 * Built by hand and not by signing in, so the rights are exactly those of the default role or of
 * the helper. The name of the role serves as the user id, and the device is the same 'counter'
 * that the test writes into its operations.
 */
const memberAs = (role: Role): Member => ({
  tenantId: 'shop',
  userId: role,
  deviceId: 'counter',
  isOwner: role === 'owner',
  permissions: new Set(role === 'helper' ? helper : defaultRoles[role].permissions),
  permissionsVersion: 1,
  highestDiscount: limits[role],
  branchIds: [],
});

/**
 * Made when the module loads, since the table of actions names these rows before openShop has
 * written them. The length must match the number of names: the cast would hide a missing id, which
 * would then be undefined.
 */
const [customer, repair, device, paid, quote, phone, session, note, part, repaired] = Array.from(
  { length: 10 },
  (_, n) => newId(n + 1),
) as [string, string, string, string, string, string, string, string, string, string];

/** A repair with a price of 5,000 DA, of which 1,000 are paid, and one row of each other kind. */
async function openShop() {
  const counter = await openCounter();
  await counter.stock(async (shop) => {
    // The cashier has opened the cash register on this device.
    await shop.tx.run(insert(deviceMembers, { deviceId: 'counter', userId: 'cashier' }));
    const currency = 'DZD';
    await shop.create(customers, { id: customer, name: 'Amine Toumi' });
    const intake = { reference: 'ATL-1', trackingToken: 't', receivedAt: 1, statusChangedAt: 1, currency };
    // No status is given here. The moves in the table name pending as the status that they leave,
    // so they depend on a new repair starting there.
    await shop.create(cases, { ...intake, id: repair, customerId: customer });
    const other = {
      id: repaired,
      reference: 'ATL-2',
      trackingToken: 'u',
      status: 'ready_for_pickup',
    } as const;
    await shop.create(cases, { ...intake, ...other, customerId: customer });
    // With this setting on, the table expects only the owner to hand over a repair that is not
    // fully paid.
    await changeSettings(shop, 'cases', { 'cases.close_with_debt_restricted': true });
    // The cycle goes by the id of the repair itself, here and in the action that adds a second
    // device.
    const broken = {
      caseId: repair,
      caseCycleId: repair,
      itemIndex: 1,
      labelCode: 'l',
      reportedProblem: 'Écran',
    };
    // The proposed price is 600,000, but the version below offers 500,000. The technician is
    // expected to get through with an agreed price of 500,000 and not with 1, so what was offered
    // decides for them, not this field.
    await shop.create(caseItems, { ...broken, id: device, proposedPrice: 600_000 });
    await shop.create(quoteVersions, { caseId: repair, caseItemId: device, version: 1, amount: 500_000 });
    const deposit = { number: 'PAY-1', currency, method: 'cash', type: 'deposit', receivedAt: 1 } as const;
    await shop.create(payments, {
      ...deposit,
      id: paid,
      customerId: customer,
      caseId: repair,
      amount: 100_000,
    });
    // Allots the whole payment to the repair and leaves nothing over, so nobody can allot the same
    // 100,000 a second time.
    await shop.create(paymentAllocations, { paymentId: paid, caseId: repair, amount: 100_000 });
    // Starts at wholesale, so that a change to retail and one to semi_wholesale can have different
    // answers. The quote has no lines, and a change of price_tier alone is not among those that
    // watchReductions follows, so the tier itself has to decide.
    await shop.create(quotes, {
      id: quote,
      number: 'DEV-1',
      issuedAt: 1,
      validUntil: '2026-12-31',
      priceTier: 'wholesale',
      currency,
    });
    const bought = { reference: 'OCC-1', currency, purchasePrice: 1, purchasedAt: 1 };
    await shop.create(usedDevices, { ...bought, id: phone });
    await shop.create(cashSessions, { id: session, number: 'Z-1', openedBy: 'owner', openedAt: 1, currency });
    // Written by the technician, who is the only one besides the owner expected to delete it.
    // Nobody may change its text.
    await shop.create(caseNotes, { id: note, caseId: repair, body: 'Fragile', createdBy: 'technician' });
    // The price that a part used in a repair is held against. At 900 the technician may add it,
    // while at 1 it takes a role that may set prices.
    await shop.create(parts, { id: part, name: 'Écran', sellPrice: 900 });
  });
  return counter;
}

interface Sent {
  readonly entity: string;
  readonly op: string;
  readonly entity_id?: string;
  readonly changes: WireRow;
  readonly meta?: WireRow;
  /** The amount that the customer pays at the same time. */
  readonly paid?: number;
}

/**
 * Names no entity_id, so the test gives the new row a fresh one for each attempt.
 */
const create = ({ name }: SyncedTable, changes: WireRow): Sent => ({ entity: name, op: 'create', changes });
const update = ({ name }: SyncedTable, id: string, changes: WireRow): Sent => ({
  entity: name,
  op: 'update',
  entity_id: id,
  changes,
});
const remove = (table: SyncedTable, id: string): Sent => ({ ...update(table, id, {}), op: 'delete' });
/**
 * Aims at the pending repair; the action for the finished one replaces entity_id in the result.
 * The status to leave goes into meta, beside details such as cancel or handover, and the new
 * status goes into changes.
 */
const move = (from: string, changes: WireRow, meta: WireRow = {}): Sent => ({
  ...update(cases, repair, changes),
  op: 'transition',
  meta: { from, ...meta },
});

const at = new Date(0).toISOString();
/**
 * The number follows PAY-1, which the shop already has. The action that jumps ahead to PAY-000900
 * replaces it and is expected to fail for everybody.
 */
const money = { number: 'PAY-2', currency: 'DZD', method: 'cash', received_at: at };
const forRepair = { ...money, customer_id: customer, case_id: repair };
const pieces = { part_id: part, occurred_at: at };
/**
 * Comes without lines, so readSale counts the whole subtotal as one piece at 1,000. A discount of
 * 80 is then measured against that 1,000.
 */
const sale = { number: 'VTE-1', currency: 'DZD', sold_at: at, subtotal: 1000 };
const used = { case_id: repair, case_item_id: device, part_id: part, name: 'Écran' };
/**
 * The device in the shop has index 1, so a second one on the same repair takes 2.
 */
const another = { item_index: 2, label_code: 'l2', reported_problem: 'Vitre' };
const takenIn = {
  reference: 'ATL-3',
  tracking_token: 'v',
  currency: 'DZD',
  customer_id: customer,
  received_at: at,
  status_changed_at: at,
};
const nobody: Role[] = [];

/** The default roles that may do each action. All others must be refused. */
const offered: readonly (readonly [what: string, to: readonly Role[], sent: Sent])[] = [
  [
    'takes a payment',
    ['receptionist', 'cashier', 'owner'],
    create(payments, { ...forRepair, type: 'partial', amount: 1 }),
  ],
  [
    'gives back more than was paid',
    nobody,
    create(payments, { ...forRepair, type: 'refund', amount: -5_000_000 }),
  ],
  [
    'gives money back under another name',
    nobody,
    create(payments, { ...forRepair, type: 'partial', amount: -1 }),
  ],
  ['gives up a debt', nobody, create(payments, { ...forRepair, type: 'write_off', amount: 400_000 })],
  [
    'takes a payment back',
    nobody,
    create(payments, { ...forRepair, type: 'reversal', amount: -100_000, reversed_payment_id: paid }),
  ],
  [
    'allots a payment twice',
    nobody,
    create(paymentAllocations, { payment_id: paid, case_id: repair, amount: 100_000 }),
  ],
  [
    'numbers a payment ahead of the others',
    nobody,
    create(payments, { ...forRepair, type: 'partial', amount: 1, number: 'PAY-000900' }),
  ],
  ['deletes a payment', ['owner'], remove(payments, paid)],
  [
    'calls a payment taken back by another',
    nobody,
    create(payments, { ...forRepair, type: 'partial', amount: 1, reversed_payment_id: paid }),
  ],
  ['takes a repair in for less', nobody, create(cases, { ...takenIn, extra_fees: -500 })],
  [
    'writes a note on a repair',
    ['receptionist', 'technician', 'cashier', 'stock_keeper', 'owner'],
    create(caseNotes, { case_id: repair, body: 'Rayé' }),
  ],
  ['changes what a part costs the shop', ['stock_keeper', 'owner'], update(parts, part, { buy_price: 1 })],
  [
    'takes a payment for a repair as if it were for a sale',
    ['receptionist', 'cashier', 'owner'],
    create(payments, { ...forRepair, type: 'final', amount: 1 }),
  ],
  [
    'takes a deposit for what a colleague took in',
    ['receptionist', 'cashier', 'owner'],
    create(payments, { ...forRepair, type: 'deposit', amount: 1 }),
  ],
  [
    'adds a device to a repair',
    ['receptionist', 'technician', 'owner'],
    create(caseItems, { ...another, case_id: repair, case_cycle_id: repair }),
  ],
  [
    'books a delivery',
    ['stock_keeper', 'owner'],
    create(stockMovements, { ...pieces, type: 'purchase', qty: 1 }),
  ],
  [
    'opens the register',
    ['cashier', 'owner'],
    create(cashSessions, { opened_by: 'cashier', opened_at: at, currency: 'DZD' }),
  ],
  [
    'spends less than nothing',
    nobody,
    create(expenses, { category: 'other', amount: -1, currency: 'DZD', spent_at: at }),
  ],
  [
    "spends credit that is nobody's",
    nobody,
    create(payments, { ...money, case_id: repair, type: 'partial', method: 'customer_credit', amount: 1 }),
  ],
  ['closes the register', ['cashier', 'owner'], update(cashSessions, session, { counted_cash: 900 })],
  ['changes what the register began with', nobody, update(cashSessions, session, { opening_float: 900 })],
  [
    'spends money',
    ['cashier', 'owner'],
    create(expenses, { category: 'other', amount: 1, currency: 'DZD', spent_at: at }),
  ],
  [
    'corrects the stock',
    ['stock_keeper', 'owner'],
    create(stockMovements, { ...pieces, type: 'adjustment', qty: 1000 }),
  ],
  [
    'returns pieces that no repair had',
    nobody,
    create(stockMovements, { ...pieces, type: 'case_return', qty: 1000 }),
  ],
  [
    'writes notes into a repair',
    ['receptionist', 'technician', 'owner'],
    update(cases, repair, { intake_notes: 'Rayé' }),
  ],
  ['prices a repair', ['receptionist', 'owner'], update(cases, repair, { extra_fees: 500 })],
  ['gives a discount on a repair', nobody, update(cases, repair, { discount_amount: 500 })],
  ['chooses the number of an invoice', nobody, update(cases, repair, { invoice_number: 'FAC-000001' })],
  [
    'agrees on a price that was offered',
    ['receptionist', 'technician', 'owner'],
    update(caseItems, device, { agreed_price: 500_000 }),
  ],
  ['agrees on another price', ['receptionist', 'owner'], update(caseItems, device, { agreed_price: 1 })],
  ['diagnoses a repair', ['receptionist', 'technician', 'owner'], move('pending', { status: 'inspected' })],
  ['cancels a repair', ['receptionist', 'owner'], move('pending', { status: 'cancelled' })],
  [
    'takes a repair in that comes back',
    ['receptionist', 'owner'],
    create(caseCycles, { case_id: repair, number: 2, reason: 'same_problem', opened_at: at }),
  ],
  [
    'cancels a repair and gives the money back',
    ['owner'],
    move('pending', { status: 'cancelled' }, { cancel: { payment_handling: 'refund' } }),
  ],
  [
    'lets a customer leave with a debt',
    ['owner'],
    {
      ...move('ready_for_pickup', { status: 'delivered' }, { handover: { leave_debt: true } }),
      entity_id: repaired,
    },
  ],
  ['moves a repair without its step', nobody, update(cases, repair, { status: 'delivered' })],
  [
    'writes more than the status with a move',
    nobody,
    move('pending', { status: 'inspected', extra_fees: 0, invoice_number: 'FAC-1' }),
  ],
  ['changes a note', nobody, update(caseNotes, note, { body: 'Solide' })],
  ['deletes a note', ['technician', 'owner'], remove(caseNotes, note)],
  [
    'sells with a discount of 8 %',
    ['receptionist', 'owner'],
    { ...create(sales, { ...sale, discount_amount: 80, total: 920 }), paid: 920 },
  ],
  ['sells on credit', ['owner'], { ...create(sales, { ...sale, total: 1000 }), paid: 999 }],
  ['sells for less than the sale comes to', nobody, create(sales, { ...sale, total: 1 })],
  [
    'takes pieces for a sale that there is not',
    nobody,
    create(stockMovements, { ...pieces, type: 'sale', qty: -10 }),
  ],
  [
    'uses a part for less than it comes to',
    nobody,
    create(caseParts, {
      case_id: repair,
      case_item_id: device,
      name: 'Écran',
      sell_price: 900,
      line_total: 0,
    }),
  ],
  [
    'uses a part of the stock',
    ['receptionist', 'technician', 'owner'],
    create(caseParts, { ...used, sell_price: 900, line_total: 900 }),
  ],
  [
    'uses it for less than it costs',
    ['receptionist', 'owner'],
    create(caseParts, { ...used, sell_price: 1, line_total: 1 }),
  ],
  ['takes a repair for a sample', nobody, update(cases, repair, { is_demo: true })],
  ['moves a device to another repair', nobody, update(caseItems, device, { case_id: note })],
  [
    'offers at retail what was a wholesale quote',
    ['receptionist', 'owner'],
    update(quotes, quote, { price_tier: 'retail' }),
  ],
  ['offers it for less to a reseller', ['owner'], update(quotes, quote, { price_tier: 'semi_wholesale' })],
  ['takes a quote for a repair', nobody, update(quotes, quote, { converted_case_id: repair })],
  ['deletes a quote', ['receptionist', 'owner'], remove(quotes, quote)],
  ['reprices a used device', ['receptionist', 'owner'], update(usedDevices, phone, { asking_price: 1 })],
  ['adds a file without sending it', nobody, create(attachments, { kind: 'document', mime: 'image/png' })],
];

/**
 * One single object, recognised by identity, so that no real failure can be mistaken for the
 * intended rollback.
 */
const nothing = new Error('Nothing of it happens');

/** A database whose transactions are always rolled back, so that each role can try the same. */
const forgetful = (database: Database): Database => ({
  ...database,
  // Replaces only this method. What does not go through a transaction still reaches the real
  // database.
  async transaction<T>(work: (tx: Transaction) => Promise<T>): Promise<T> {
    let done: T;
    // Keeps the result first and throws afterwards: the throw makes the database roll back, and
    // the result would otherwise be lost with it.
    const trial = database.transaction(async (tx) => {
      done = await work(tx);
      throw nothing;
    });
    // Swallows only the error thrown above. A failure inside the work itself goes on to the
    // caller, as it would without the wrapper.
    await trial.catch((error) => {
      if (error !== nothing) throw error;
    });
    // Set by now, because work that failed before the assignment has already thrown its own error
    // above.
    return done!;
  },
});

it('takes from a device only what the app offers to its member', async () => {
  const { server } = await openShop();
  const trial = { ...server, database: forgetful(server.database) };
  const taken = [];
  // Takes paid out of the operation, since it is a note for this test and not a field that a
  // device sends.
  for (const [what, , { paid, ...sent }] of offered) {
    const by: Role[] = [];
    for (const role of staff) {
      const made = { op_id: newId(), client_ts: at, device_id: 'counter', user_id: role, base_version: 1 };
      // What the table gives comes last and wins, so an update keeps the id of its row and a move
      // keeps its meta, while a create falls back to the fresh id.
      const operation = { entity_id: newId(), meta: null, group_id: 'action', ...made, ...sent };
      const payment = create(payments, {
        ...money,
        type: 'final',
        sale_id: operation.entity_id,
        amount: paid ?? 0,
      });
      // The payment copies the sale's operation, and with it the group_id, so both belong to one
      // action, but it needs ids of its own. Paying 920 settles the discounted sale; paying 999 of
      // 1,000 leaves 1 owed, which makes it a sale on credit.
      const action = paid
        ? [operation, { ...operation, ...payment, entity_id: newId(), op_id: newId() }]
        : [operation];
      // Only the first answer is looked at. Where a payment goes along, that is the answer for the
      // sale.
      const [answer] = await pushOperations(trial, memberAs(role), action);
      // A refusal also has to carry one of the codes below. Otherwise an action that fails for
      // another reason, such as a row that is not found, would pass for a missing right.
      if (answer!.status === 'applied') by.push(role);
      else
        expect(answer!.code, what).toMatch(/denied|unsupported|not_writable|amount_invalid|limit_exceeded/);
    }
    taken.push([what, by]);
  }
  // Compares the whole table at once, so a failure shows every action whose roles differ and not
  // just the first.
  expect(taken).toEqual(offered.map(([what, to]) => [what, to]));
});

// The answer has to be not_found and not permission_denied, although a technician who sends the
// same change for an accepted device is denied. Without the row there is nothing to judge the
// right by.
it('refuses a change of something that never arrived, whatever it depends on', async () => {
  const { server } = await openCounter();
  const made = {
    op_id: newId(),
    client_ts: at,
    device_id: 'counter',
    user_id: 'technician',
    base_version: 1,
  };
  const answered = { ...update(caseItems, newId(), { decision: 'pending' }), meta: null, group_id: null };
  const [answer] = await pushOperations(server, memberAs('technician'), [{ ...made, ...answered }] as never);
  expect(answer!.code).toBe('not_found');
});
