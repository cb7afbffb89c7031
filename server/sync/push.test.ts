/*
 * Sends operations to a server, either through a device that syncs or by hand-made messages, and
 * checks the answers and the rows that remain. Rows are mostly laid down on the server first, then
 * changed by a device whose knowledge or clock is behind. Messages made by hand reach states that
 * the app's own writer would hardly produce, such as foreign ids, invalid values or a repeated
 * operation. Where a test reads from the device after such a message, it syncs first, since the
 * push went past the device.
 */
import { expect, it } from 'vitest';
import { newId } from '#core/data/new-id.ts';
import { integer } from '#core/db/column.ts';
import { Sql, sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { payments } from '#core/db/tables/payments.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { usedDevices } from '#core/db/tables/used-devices.ts';
import { users } from '#core/db/tables/users.ts';
import type { WireRow } from '#core/sync/wire.ts';
import type { Member } from '../accounts/member.ts';
import { ShopWriter } from '../store/shop-writer.ts';
import { openCounter } from '../testing/open-counter.ts';
import { pushOperations } from './push.ts';

const minute = 60_000;
const hour = 60 * minute;
/**
 * What a repair needs besides its customer, which the tests add themselves.
 */
const repair = { reference: 'MNT-1', trackingToken: 'x', currency: 'DZD', receivedAt: 0, statusChangedAt: 0 };

/** A change of a customer by a device that knows the first version of the row, and has no correct time. */
const updateOf = (id: string, changes: WireRow) => ({
  client_ts: new Date(0).toISOString(),
  op_id: newId(),
  entity: 'customers',
  entity_id: id,
  op: 'update',
  base_version: 1,
  changes,
  meta: null,
  group_id: null,
  device_id: 'device',
  user_id: 'amel',
});

// In both cases the plain clocks would name the wrong winner. A slow bench writes a minute after
// the counter but shows a time 59 minutes before it. A fast bench writes a minute before the
// counter but shows a time 59 minutes after it.
it.each([
  ['slow', -hour, 'bench'],
  ['fast', hour, 'counter'],
] as const)(
  'lets the later of two changes stay when the clock of a device is an hour %s',
  async (_, ahead, later) => {
    const counter = await openCounter();
    const bench = counter.beside('karim');
    const id = await counter.act((tx) => tx.create(customers, { name: 'Amel' }));
    // The bench must have the row before its clock goes wrong, or it would have nothing to change.
    await bench.device.sync('good');
    bench.device.ahead = ahead;
    // Each device writes its own name, so the value that stays tells who won.
    const writeTo = (name: 'bench' | 'counter') =>
      (name === 'bench' ? bench : counter).device.writer.update(customers, id, { name });
    await writeTo(later === 'bench' ? 'counter' : 'bench');
    counter.pass(minute);
    await writeTo(later);
    // The counter syncs twice because the bench sends its change only after the counter's first
    // sync. Without the second, the counter could not know a later change of the bench.
    for (const { device } of [counter, bench, counter]) await device.sync('good');
    expect([await counter.read(customers, id), await bench.read(customers, id)]).toMatchObject([
      { name: later },
      { name: later },
    ]);
  },
);

it('keeps the last word of a device, whatever its clock showed', async () => {
  const { server, device, stock, read } = await openCounter();
  const id = await stock((shop) => shop.create(customers, { name: 'Amel' }));
  const first = { ...updateOf(id, { name: 'Amel B.' }), client_ts: new Date(server.now()).toISOString() };
  // Carries the time 0 and still knows only the first version, so by time and version the change
  // before it looks later. It wins because both come from the same device, whose own earlier
  // values never count against it.
  const last = updateOf(id, { name: 'Amel Benali' });
  await pushOperations(server, device.member, [first, last]);
  await device.sync('good');
  expect(await read(customers, id)).toMatchObject({ name: 'Amel Benali' });
});

it('takes a list from an older version of the app, and keeps the entries that it may not have known', async () => {
  const { server, device, stock, read, act } = await openCounter();
  const id = await stock((shop) => shop.create(customers, { name: 'Amel', tags: '["Fidèle"]' }));
  // The list comes as an array, while the row stores it as text. The device knew the version with
  // "Fidèle", so the empty list removes that entry.
  await pushOperations(server, device.member, [updateOf(id, { tags: [] })]);
  await device.sync('good');
  expect(await read(customers, id)).toMatchObject({ tags: '[]' });
  await act((tx) => tx.update(customers, id, { tags: '["Garage"]' }));
  // Still based on the first version, which is older than "Garage". The list therefore adds its
  // entry and does not remove the one that it could not know.
  await pushOperations(server, device.member, [updateOf(id, { tags: ['Pressé'] })]);
  await device.sync('good');
  expect(await read(customers, id)).toMatchObject({ tags: '["Garage","Pressé"]' });
});

it('lets others change what a device with a fast clock made before it first heard from the server', async () => {
  const counter = await openCounter();
  const bench = counter.beside('karim');
  // The clock is wrong before the first sync, so the new row is made with a time that lies an hour
  // ahead. Taken as it stands, that time would make the bench's change look older than the
  // creation, and the new name would be lost.
  counter.device.ahead = hour;
  const id = await counter.act((tx) => tx.create(customers, { name: 'Amel' }));
  await bench.device.sync('good');
  await bench.act((tx) => tx.update(customers, id, { name: 'Amel B.' }));
  expect(await bench.read(customers, id)).toMatchObject({ name: 'Amel B.' });
});

it('refuses nothing because its disk is full', async () => {
  const { server, device, stock } = await openCounter();
  const id = await stock((shop) => shop.create(customers, { name: 'Amel' }));
  // The name has 4 × 10,000 = 40,000 characters, too many for the pages that are left below.
  const change = updateOf(id, { name: 'Amel'.repeat(10_000) });
  const size = await server.database.first(sql`PRAGMA page_count`, { pageCount: integer() });
  // Leaves enough space to store a refusal, but not the change itself.
  await server.database.run(new Sql(`PRAGMA max_page_count = ${size!.pageCount + 15}`));
  // The call has to fail as a whole. A refusal would be stored under the operation's id and
  // returned whenever the device tried again.
  await expect(pushOperations(server, device.member, [change])).rejects.toThrow('disk is full');
  await server.database.run(sql`PRAGMA max_page_count = 100000`);
  // The same operation, with the same id, is applied once there is space. That proves that the
  // failed attempt left no answer behind.
  expect(await pushOperations(server, device.member, [change])).toMatchObject([{ status: 'applied' }]);
});

it('keeps the rows of a shop among themselves, whatever a device sends', async () => {
  const { server, device, act, stock, read } = await openCounter();
  const theirs = await server.database.transaction((tx) =>
    new ShopWriter(tx, 'other', server.now()).create(customers, { name: 'Theirs' }),
  );
  const id = await stock((shop) => shop.create(customers, { name: 'Ours' }));
  // Tries to change the row's id, shop and creator along with values that a device may set. Only
  // the branch and the name may get through.
  const operation = {
    ...updateOf(id, {
      id: 'moved',
      tenant_id: 'other',
      created_by: 'nobody',
      branch_id: 'centre',
      name: 'Ours still',
    }),
    client_ts: new Date(server.now()).toISOString(),
  };
  await pushOperations(server, device.member, [operation]);
  // A real user, but of the other shop, so it is the shop that must be checked and not just
  // whether the user exists.
  const stranger = await server.database.transaction((tx) =>
    new ShopWriter(tx, 'other', server.now()).create(users, { name: 'Stranger', phone: '+213555000009' }),
  );
  // The same member in every respect but the shop, so nothing else can explain a different answer.
  const others = { ...device.member, tenantId: 'other' };
  const answers = [
    ...(await pushOperations(server, device.member, [{ ...operation, op_id: 'two', user_id: stranger }])),
    // Only the shop that sent an operation is told its result.
    ...(await pushOperations(server, others, [operation])),
  ];
  expect(answers.map(({ code }) => code)).toEqual(['validation_failed', 'not_found']);
  // The attempt from the other shop must not have replaced the noted operation, or its own shop
  // would no longer be told that it was applied.
  expect(await pushOperations(server, device.member, [operation])).toMatchObject([{ status: 'duplicate' }]);
  await device.sync('good');
  expect(await read(customers, id)).toMatchObject({
    id,
    tenantId: 'shop',
    createdBy: null,
    branchId: 'centre',
    name: 'Ours still',
  });

  // Here the row itself is new and belongs to the shop, but it names a customer of the other one.
  // The server refuses it, and the device removes it again.
  const stolen = await act((tx) => tx.create(cases, { ...repair, customerId: theirs }));
  expect(await read(cases, stolen)).toBeUndefined();
});

it('answers an operation that comes again with what its new sender may see', async () => {
  const { server, device, stock } = await openCounter();
  const bought = { reference: 'OCC-1', currency: 'DZD', purchasePrice: 9000, purchasedAt: 1 };
  const id = await stock((shop) => shop.create(usedDevices, { ...bought, sellerName: 'Omar' }));
  // Built once, outside the function, so that both members send the same operation id. The second
  // call therefore gets the remembered answer and is not carried out.
  const moved = { ...updateOf(id, { status: 'sold' }), entity: 'used_devices', op: 'transition' };
  const send = async (member: Member) => {
    // The row is not reserved, so the move does not fit and is refused. A refusal brings the
    // server's row along, which is what this test looks at.
    const [answer] = await pushOperations(server, member, [{ ...moved, meta: { from: 'reserved' } }]);
    return answer?.server_row;
  };
  expect(await send(device.member)).toMatchObject({ seller_name: 'Omar', purchase_price: 9000 });
  // Differs from the first sender only in the rights of an owner. If the stored answer were sent
  // as it was, the seller and the purchase price would show.
  const technician = { ...device.member, isOwner: false };
  expect(await send(technician)).toMatchObject({ id, seller_name: null, purchase_price: 0 });
});

it('lets no device change what is fixed, or what the shop works out', async () => {
  const { server, device, stock } = await openCounter();
  const customerId = await stock((shop) => shop.create(customers, { name: 'Amel' }));
  const caseId = await stock((shop) => shop.create(cases, { ...repair, customerId }));
  const answers = await pushOperations(server, device.member, [
    updateOf(customerId, { name: 'Amel B.', balance_cache: -5000 }),
    { ...updateOf(caseId, { reference: 'MNT-2' }), entity: 'cases' },
  ]);
  // The operations are not refused for such fields. The fields are left out, and the answer names
  // them so that the device can put its own values right.
  expect(answers.map((answer) => answer.skipped_fields)).toEqual([['balance_cache'], ['reference']]);
});

it('takes no line of a quote for a device that it has just refused', async () => {
  const { server, device, stock } = await openCounter();
  const quote = { number: 'DEV-1', issuedAt: 1, validUntil: '2030-01-01', currency: 'DZD' };
  const quote_id = await stock((shop) => shop.create(quotes, quote));
  // The text in place of a price makes the item invalid. The line refers to it by its id and has
  // nothing wrong itself.
  const item = { ...updateOf(newId(), { quote_id, labor_price: 'x' }), entity: 'quote_items', op: 'create' };
  const line = { quote_id, quote_item_id: item.entity_id, line_index: 1, name: 'Écran', unit_price: 100 };
  const answers = await pushOperations(server, device.member, [
    item,
    { ...updateOf(newId(), line), entity: 'quote_lines', op: 'create' },
  ]);
  // Without a group id, the operations are two actions. The second fails only because the push
  // remembers, across the actions of a batch, which new rows were refused.
  expect(answers.map(({ code }) => code)).toEqual(['validation_failed', 'sync_dependency_rejected']);
});

it('takes what a device adds to a row that came whole, and no other amount for a payment', async () => {
  const { server, device, stock, read } = await openCounter();
  // Marks the rows as first made on this device, although the server already holds them in full.
  const originDeviceId = 'device';
  const paid = { type: 'deposit', method: 'cash', currency: 'DZD', number: 'PAY-1', receivedAt: 1 } as const;
  const [customerId, paymentId] = await stock(async (shop) => [
    await shop.create(customers, { name: 'Amel', originDeviceId }),
    await shop.create(payments, { ...paid, amount: 5000, originDeviceId }),
  ]);
  // Sends the creation of a row that exists, with the current time, so that its values are not
  // passed over for being old.
  const madeAgain = (entity: string, id: string, changes: WireRow) => ({
    ...updateOf(id, changes),
    client_ts: new Date(server.now()).toISOString(),
    entity,
    op: 'create',
  });
  // The customer's name may still be completed, and a payment with the same amount is accepted as
  // a repetition. The last one names the same payment with 100 instead of 5000, which would change
  // money already received.
  const answers = await pushOperations(server, device.member, [
    madeAgain('customers', customerId!, { name: 'Amel Benali' }),
    madeAgain('payments', paymentId!, { amount: 5000 }),
    madeAgain('payments', paymentId!, { type: 'final', amount: 100 }),
  ]);
  expect(answers.map(({ status }) => status)).toEqual(['applied', 'applied', 'rejected']);
  await device.sync('good');
  expect(await read(customers, customerId!)).toMatchObject({ name: 'Amel Benali' });
  expect(await read(payments, paymentId!)).toMatchObject({ amount: 5000 });
});

it('takes a payment once that a lost device and the one in its place both send, by their own clocks', async () => {
  const { server, device, stock, read } = await openCounter();
  const paid = { type: 'deposit', method: 'cash', currency: 'DZD', number: 'PAY-1', amount: 5000 } as const;
  const { userId: createdBy } = device.member;
  const id = await stock((shop) =>
    shop.create(payments, { ...paid, receivedAt: 3_600_000, createdBy, originDeviceId: 'lost' }),
  );
  // The new device puts the payment at time 0, the lost one an hour later (3,600,000 ms). The id,
  // the amount and the member are the same, so it is one payment.
  const received_at = new Date(0).toISOString();
  const again = { ...updateOf(id, { ...paid, received_at }), entity: 'payments', op: 'create' };
  // The creation counts as applied, and the answer carries the time that the server kept, so that
  // the device can take it over.
  expect(await pushOperations(server, device.member, [again])).toMatchObject([
    { status: 'applied', server_values: { received_at: new Date(3_600_000).toISOString() } },
  ]);
  expect(await read(payments, id)).toMatchObject({ receivedAt: 3_600_000 });
});

it.each([
  ['refund', 'permission_denied'],
  ['keep_as_credit', undefined],
])(
  'asks for the right to refunds only of who gives money back with a cancelled repair: %s',
  async (handling, code) => {
    const { server, device, stock } = await openCounter();
    const caseId = await stock((shop) => shop.create(cases, { ...repair, customerId: newId() }));
    // Both runs send the same cancellation and differ only in what happens to the money.
    const cancellation = {
      ...updateOf(caseId, { status: 'cancelled' }),
      entity: 'cases',
      op: 'transition',
      meta: { from: 'pending', cancel: { payment_handling: handling } },
    };
    // May cancel repairs but has no right to refunds. A refusal can therefore come only from the
    // money, not from the cancellation.
    const receptionist = {
      ...device.member,
      isOwner: false,
      permissions: new Set(['cases.cancel'] as const),
    };
    const [answer] = await pushOperations(server, receptionist, [cancellation]);
    // An accepted operation carries no code, so undefined stands for success.
    expect(answer?.code).toBe(code);
  },
);

it('counts a repair that moves to another customer with that one alone', async () => {
  const { act, stock, read } = await openCounter();
  const [former, next] = await stock(async (shop) => [
    await shop.create(customers, { name: 'Amel' }),
    await shop.create(customers, { name: 'Karim' }),
  ]);
  // Made through the device and not on the server, so the count of the first customer goes through
  // the same path as the move.
  const id = await act((tx) => tx.create(cases, { ...repair, customerId: former! }));
  expect(await read(customers, former!)).toMatchObject({ casesCount: 1 });
  await act((tx) => tx.update(cases, id, { customerId: next! }));
  // The former customer has to go back to 0. Counting only for the customer named in the changed
  // row would leave the repair with both.
  expect(await read(customers, former!)).toMatchObject({ casesCount: 0, openCasesCount: 0 });
  expect(await read(customers, next!)).toMatchObject({ casesCount: 1, openCasesCount: 1 });
});
