/*
 * Checks the cash figures that the server holds once a register closes on a device registered in
 * two shops. openSecondShop prepares the data, signs the device in and opens a session with 5000
 * in the drawer. It hands back the actions that a day strings together, and a closing step that
 * syncs and then reads the server's rows. Money arrives in two ways: recorded on the device and
 * synced later, or requested from the server directly. The table gives each day its expected
 * bookings in time order, its expected cash and its totals as JSON text.
 */
import { expect, it } from 'vitest';
import type { PaymentMethod } from '#core/codes/payments.ts';
import { newId } from '#core/data/new-id.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { cashSessions } from '#core/db/tables/cash-sessions.ts';
import { customers } from '#core/db/tables/customers.ts';
import { devices } from '#core/db/tables/devices.ts';
import { payments } from '#core/db/tables/payments.ts';
import { deviceIdProvider } from '#core/device/device-id.ts';
import { syncEngineProvider, syncWriterProvider } from '#core/sync/sync-providers.ts';
import { cancelCase } from '#features/cases/data/workflow/cancel.ts';
import { closeRegister, openRegister } from '#features/cash-register/data/sessions/run-register.ts';
import { serverMoneyProvider } from '#features/payments/data/corrections/server-money.ts';
import { recordCasePayment } from '#features/payments/data/record-case-payment.ts';
import { inShop } from '../in-shop.ts';
import { sampleShop } from '../sample/sample-shops.ts';
import { changeSettings } from '../store/change-settings.ts';
import { shops } from '../store/server-tables.ts';
import { testShop } from '../testing/test-shop.ts';

const currency = 'DZD';

/**
 * Opens the cash register of a second shop on a device that belongs to both shops of its owner. A repair for 4000 waits
 * there.
 */
async function openSecondShop() {
  const shop = await testShop();
  const { context } = shop;
  const counter = shop.newDevice();
  // Read before the sign-in, as the other shop needs this very id for its own row of the device.
  const id = await counter.read(deviceIdProvider)();
  // Relies on the test server holding a shop besides the sample one: with none, `first!.id` below
  // would throw.
  const isFirst = sql`SELECT id FROM ${shops} WHERE id <> ${sampleShop.id}`;
  const first = await context.database.first(isFirst, pick(shops, 'id'));
  await inShop(context, first!.id, (writer) =>
    writer.create(devices, { id, name: 'Web', platform: 'web', deviceCode: '01' }),
  );
  const [customerId, caseId] = [newId(), newId()];
  await inShop(context, sampleShop.id, async (writer) => {
    // Written on the server before the device's first sync, so the setting is there when the
    // register opens.
    await changeSettings(writer, 'cash', { 'cash.session_scope': 'device' });
    await writer.create(customers, { id: customerId, name: 'Amel' });
    const times = { receivedAt: 1, statusChangedAt: 1 };
    const intake = { id: caseId, customerId, reference: 'MNT-1', trackingToken: 't', currency, ...times };
    await writer.create(cases, intake);
    const device = { caseId, caseCycleId: caseId, itemIndex: 1, labelCode: 'l', reportedProblem: 'Écran' };
    // An accepted price of 4000 leaves room for what the days take: the largest payment is 2000.
    await writer.create(caseItems, { ...device, decision: 'accepted', agreedPrice: 4000 });
  });
  await shop.signIn(counter, 'owner');
  const sync = () => counter.read(syncEngineProvider).requestSync();
  // The customer, the repair and the setting were written on the server alone, so the device has
  // to fetch them before it can work with them.
  await sync();
  const writer = counter.read(syncWriterProvider);
  const sessionId = await writer.transaction(openRegister, { openingFloat: 5000, currency });
  const money = counter.read(serverMoneyProvider);
  return {
    async pay(amount: number): Promise<void> {
      // Each action moves the clock first. The payments then differ in time, and the order by
      // `received_at` in `close` is the order of the day.
      shop.pass(1000);
      const payment = { id: newId(), caseId, amount, method: 'cash', type: 'partial' } as const;
      await writer.transaction(recordCasePayment, payment);
    },
    async payOnline(amount: number, method: PaymentMethod = 'cash'): Promise<void> {
      shop.pass(1000);
      // No sync follows, so a day can cancel the repair while the device has yet to fetch this
      // payment.
      await money.takeFromCustomer({ customerId, amount, method, reference: '', note: '' }, newId());
    },
    async cancel(): Promise<void> {
      shop.pass(1000);
      // The refund is what produces the negative rows, such as "cash -2000" after a payment of
      // 2000.
      await writer.transaction(cancelCase, { caseId, reason: 'duplicate', paymentHandling: 'refund' });
    },
    /** Closes the cash register. Returns the payments, and the session as the server has calculated it. */
    async close() {
      shop.pass(1000);
      // The count is 5000 on each day, also where 5300 is expected, so the expected cash cannot
      // simply be the counted cash.
      await writer.transaction(closeRegister, { sessionId, countedCash: 5000, note: 'Comptée' });
      // Carries the closing to the server. Its rows are read only afterwards, when the device has
      // been stopped.
      await sync();
      await counter.read(syncEngineProvider).stop();
      await counter.dispose();
      const booked = await context.database.all(
        sql`SELECT * FROM ${payments} ORDER BY received_at`,
        payments,
      );
      // Needs no condition, since the set-up opens a single session.
      const session = await context.database.first(sql`SELECT * FROM ${cashSessions}`, cashSessions);
      return {
        booked: booked.map(({ method, amount }) => `${method} ${amount}`),
        expectedCash: session?.expectedCash,
        totalsByMethod: session?.totalsByMethod,
      };
    },
  };
}

type Day = (shop: Awaited<ReturnType<typeof openSecondShop>>) => Promise<unknown>;

// The expected cash is the float plus the cash movements: 5000 + 2000 - 2000 = 5000 on the first
// day, and 5000 + 300 = 5300 on the last, where the 700 by card stay out of the drawer.
it.each<[string, Day, string[], number, string]>([
  [
    'cash that is given back for a repair before the server has heard of it',
    async ({ pay, cancel }) => {
      await pay(2000);
      await cancel();
    },
    ['cash 2000', 'cash -2000'],
    5000,
    '{"cash":0}',
  ],
  [
    'cash that the server booked, and that is given back before the device has synced',
    async ({ payOnline, cancel }) => {
      await payOnline(1500);
      await cancel();
    },
    ['cash 1500', 'cash -1500'],
    5000,
    '{"cash":0}',
  ],
  [
    'cash and a card that the server booked',
    async ({ payOnline }) => {
      await payOnline(700, 'card_tpe');
      await payOnline(300);
    },
    ['card_tpe 700', 'cash 300'],
    5300,
    '{"card_tpe":700,"cash":300}',
  ],
])(
  'counts in the register of a device that two shops know: %s',
  async (_, day, booked, expectedCash, totalsByMethod) => {
    const shop = await openSecondShop();
    await day(shop);
    expect(await shop.close()).toEqual({ booked, expectedCash, totalsByMethod });
  },
);
