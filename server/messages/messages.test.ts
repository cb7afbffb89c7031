/*
 * Runs a shop on the server and a device at its counter together, to test how messages to
 * customers are worded, recorded, queued and sent. All tests but the last start from
 * `shopWithRepair`, which writes its rows on the server and syncs them to the device. After that,
 * a test changes the server directly, moves the clock with `pass` and syncs again before it looks
 * at the device. Reminders come from explicit calls of `doHourlyWork`, so a test decides when they
 * are written.
 */
import { expect, it } from 'vitest';
import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { readRow } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { customers } from '#core/db/tables/customers.ts';
import { messageTemplates } from '#core/db/tables/message-templates.ts';
import { messages } from '#core/db/tables/messages.ts';
import type { Container } from '#core/providers/index.ts';
import { syncEngineProvider, syncWriterProvider } from '#core/sync/sync-providers.ts';
import { caseMessageProvider } from '#features/messages/data/prepare/case-message.ts';
import { recordMessage } from '#features/messages/data/record-message.ts';
import { smsGatewayProvider, switchSmsGateway } from '#features/messages/data/sms-gateway.ts';
import { waitingMessagesProvider } from '#features/messages/data/waiting-messages.ts';
import { notificationListProvider } from '#features/notifications/data/notification-list.ts';
import { notificationPath } from '#features/notifications/notification-path.ts';
import { doHourlyWork } from '../hourly-work.ts';
import { inShop } from '../in-shop.ts';
import { sampleShop } from '../sample/sample-shops.ts';
import { ShopWriter } from '../store/shop-writer.ts';
import { minute, testShop } from '../testing/test-shop.ts';

const day = 24 * 60 * minute;
/**
 * Fixed, so that `prepared` and the tests can name the repair without being handed its id.
 */
const caseId = '0197a000-0000-7000-8000-000000000001';

/** A shop with a repair that has been ready for its customer since yesterday, and a device at its counter. */
async function shopWithRepair() {
  const shop = await testShop();
  const now = shop.context.now();
  await shop.context.database.transaction(async (tx) => {
    const writer = new ShopWriter(tx, sampleShop.id, now);
    const customerId = await writer.create(customers, {
      name: 'Yacine',
      primaryPhone: '+213555000009',
      smsLocale: 'ar',
    });
    const digits = { phoneDigits: '', nationalDigits: '' };
    // The primary number is created last, yet the first test expects it first among the
    // recipients, so insertion order cannot explain the result. The same test expects +21321000000
    // to be left out.
    for (const phone of ['+21321000000', '+33612345678', '+213555000009']) {
      await writer.create(customerPhones, { customerId, phone, ...digits });
    }
    // This number belongs to the customer too, but it is flagged as wrong and must not show up
    // among the recipients.
    const strangers = { phone: '+213666000008', flaggedWrongNumberAt: now };
    await writer.create(customerPhones, { customerId, ...strangers, ...digits });
    // The texts expected below depend on these values: cycle 3 is written as ATL-000007-R2, and a
    // balance of 350_000 as 3 500. Tracking is off, so the token alone must not bring a link into
    // a text.
    await writer.create(cases, {
      id: caseId,
      customerId,
      reference: 'ATL-000007',
      status: 'ready_for_pickup',
      currency: 'DZD',
      currentCycle: 3,
      balance: 350_000,
      trackingToken: 'secret',
      trackingEnabled: false,
      receivedAt: now - 3 * day,
      statusChangedAt: now - day,
      readyAt: now - day,
      needsContact: true,
    });
    await writer.create(caseItems, {
      caseId,
      caseCycleId: caseId,
      cycle: 3,
      itemIndex: 1,
      labelCode: 'x',
      reportedProblem: 'x',
      brand: 'Samsung',
      model: 'A52',
    });
  });
  const device = shop.newDevice();
  await shop.signIn(device, 'owner');
  // The rows above exist only on the server until this sync, and the tests prepare messages on the
  // device.
  await device.read(syncEngineProvider).requestSync();
  return { ...shop, device };
}

const prepared = (device: Container) =>
  device.load(caseMessageProvider({ caseId, event: 'ready_for_pickup' }));

it('writes to a customer in their language, and notes what went out', async () => {
  const { device, context } = await shopWithRepair();
  const message = await prepared(device);
  expect(message).toMatchObject({ language: 'ar', recipients: ['+213555000009', '+33612345678'] });
  expect(message?.texts.whatsapp.body).toBe(
    'مرحبا Yacine، Samsung A52 الخاص بك جاهز ✅ المبلغ المتبقي: \u20663 500 د.ج\u2069. Atelier Benali – \u20660550 00 01 01\u2069',
  );

  const sent = {
    message: message!,
    channel: 'sms',
    transport: 'device_sms_intent',
    offline: true,
  } as const;
  // A single SMS holds 160 plain characters, so 161 need the two segments that are expected below.
  await device.read(syncWriterProvider).transaction(recordMessage, {
    ...sent,
    to: '+213555000009',
    body: 'a'.repeat(161),
  });
  // Read from the device's own database before the test asks for a sync: recording the message is
  // what clears the flag.
  const repair = await readRow(device.read(appDatabaseProvider), cases, sampleShop.id, caseId);
  expect(repair).toMatchObject({ needsContact: false });
  await device.read(syncEngineProvider).requestSync();
  // This reads the server's database, so it also shows that the message made it through the sync.
  const stored = await context.database.all(sql`SELECT * FROM ${messages}`, messages);
  expect(stored).toMatchObject([{ status: 'opened_on_device', segments: 2, offline: true, caseId }]);
  await device.dispose();
});

it("takes the shop's own words, with the link that only the server knows, or without the server none", async () => {
  const { device, context, shutDown } = await shopWithRepair();
  await context.database.transaction(async (tx) => {
    const rows = new ShopWriter(tx, sampleShop.id, context.now());
    await rows.update(cases, caseId, { trackingEnabled: true });
    // The double brackets mark a part that goes away as a whole, with its leading space, when its
    // placeholder has no value. The end of this test relies on that.
    await rows.create(messageTemplates, {
      event: 'ready_for_pickup',
      locale: 'ar',
      channel: 'sms',
      body: '{ref}[[ {Lien_Document}]]',
    });
  });
  await device.read(syncEngineProvider).requestSync();
  expect((await prepared(device))?.texts.sms.body).toMatch(
    /ATL-000007-R2\u2069 \u2066http.*\/t\/secret\u2069$/,
  );
  shutDown();
  // Without the refresh, the device could answer with the message that it loaded while the server
  // was still there.
  device.refresh(caseMessageProvider({ caseId, event: 'ready_for_pickup' }));
  expect((await prepared(device))?.texts.sms.body).toBe('\u2066ATL-000007-R2\u2069');
  await device.dispose();
});

it('names all that a customer forgot also where the server adds the link', async () => {
  const { device, context, pass } = await shopWithRepair();
  await inShop(context, sampleShop.id, async (shop) => {
    const body = '{ref} {document_link}';
    await shop.create(messageTemplates, {
      event: 'uncollected_reminder',
      locale: 'ar',
      channel: 'sms',
      body,
    });
    // The id and creation time are taken out so that the copy gets its own. The copy is made
    // before tracking is switched on, so only the first repair has a link to offer, while both
    // have been ready for equally long.
    const { id, createdAt, ...repair } = (await shop.read(cases, caseId))!;
    await shop.update(cases, caseId, { trackingEnabled: true });
    await shop.create(cases, { ...repair, reference: 'ATL-000008', trackingToken: 'other' });
  });
  // With the day that had already passed, both repairs have now been ready for nine days.
  pass(8 * day);
  await doHourlyWork(context, 'https://shop.example');
  await device.read(syncEngineProvider).requestSync();
  const reminder = await device.load(caseMessageProvider({ caseId, event: 'uncollected_reminder' }));
  // One text has to name both repairs and still end up with the link of the first.
  expect(reminder?.texts.sms.body).toMatch(/ATL-000007.*ATL-000008.*secret/);
  await device.dispose();
});

it('reminds customers once of a device that they forgot: by itself, or over the phone of the staff', async () => {
  const { device, context, pass, log } = { log: [] as string[], ...(await shopWithRepair()) };
  // The log is replaced because the texts that the server sends itself are visible there, one line
  // for each.
  const remind = () => doHourlyWork({ ...context, log: (line) => log.push(line) }, 'https://shop.example');
  const waiting = async () => {
    await device.read(syncEngineProvider).requestSync();
    return device.load(waitingMessagesProvider);
  };
  await remind();
  // The repair has been ready for one day only, which is too early for a reminder.
  expect(await waiting()).toEqual([]);
  pass(7 * day);
  await remind();
  // The second run must find the reminder of the first and add none: the list below has to hold
  // exactly one message. Its text ends in 8, the one day from the start plus the seven that
  // passed.
  await remind();
  expect(await waiting()).toMatchObject([
    {
      customerName: 'Yacine',
      transport: 'whatsapp_link',
      caseReference: 'ATL-000007',
      body: expect.stringMatching(/: 8\.$/),
    },
  ]);
  const notices = (await device.load(notificationListProvider(false))).notifications;
  expect(notices.map(({ link }) => notificationPath(link))).toEqual(['/cases/to-send']);

  // The staff get to it later, and hear that the number has no WhatsApp.
  pass(7 * day);
  await inShop(context, sampleShop.id, async (shop) => {
    const [phone] = await shop.find(customerPhones, sql`phone = '+213555000009'`);
    await shop.update(customerPhones, phone!.id, { isWhatsapp: false });
  });
  // This run adds no reminder but rewrites the queued one: the days rise from 8 to 15, and the
  // transport follows the change to the number.
  await remind();
  expect(await waiting()).toMatchObject([
    { transport: 'device_sms_intent', body: expect.stringMatching(/: 15\.$/) },
  ]);

  // The number was marked as wrong, so the queued message moves to another number of the customer.
  await inShop(context, sampleShop.id, async (shop) => {
    const [phone] = await shop.find(customerPhones, sql`phone = '+213555000009'`);
    await shop.update(customerPhones, phone!.id, { flaggedWrongNumberAt: shop.now });
  });
  // No hourly work runs in between, so the change to the phone and a sync are enough to move the
  // message.
  expect(await waiting()).toMatchObject([{ to: '+33612345678' }]);

  // `writeReminders` sends by SMS only when a reminder was added in the same run. One that was
  // queued before the switch stays with the staff, which is why the repair has to become ready
  // anew below.
  await switchSmsGateway(device, true);
  expect(await device.load(smsGatewayProvider)).toMatchObject({ isOn: true, quota: 100, used: 0 });
  // The customer collects the device before the message was sent, and brings it back.
  await inShop(context, sampleShop.id, (shop) => shop.update(cases, caseId, { status: 'delivered' }));
  expect(await waiting()).toEqual([]);
  // The new `readyAt` starts another wait. The earlier reminder was created before it and no
  // longer counts, so a second one is due after the eight days.
  await inShop(context, sampleShop.id, (shop) =>
    shop.update(cases, caseId, { status: 'ready_for_pickup', readyAt: shop.now }),
  );
  pass(8 * day);
  await remind();
  // The exact list proves that one SMS went out, to the number that is not flagged as wrong.
  expect(log).toEqual([expect.stringContaining('SMS to +33612345678')]);
  expect(await waiting()).toEqual([]);
  // Whoever has just been reminded need not be called to hear the same.
  const repair = await readRow(device.read(appDatabaseProvider), cases, sampleShop.id, caseId);
  expect(repair).toMatchObject({ needsContact: false });
  await device.dispose();
});

it('lets only those who manage the shop switch who sends its SMS', async () => {
  const { newDevice, signIn } = await testShop();
  const device = newDevice();
  await signIn(device, 'technician');
  await expect(switchSmsGateway(device, true)).rejects.toMatchObject({ kind: 'forbidden' });
  const call = { path: '/api/v1/cases/none/messages/prepare', method: 'POST' } as const;
  const asked = device
    .read(apiClientProvider)
    .call({ ...call, body: { event: 'custom', channel: 'sms', locale: 'fr' } });
  // The same technician gets `notFound` for a case that does not exist, not `forbidden`, so the
  // refusal above concerns the switch and not messages as such.
  await expect(asked).rejects.toMatchObject({ kind: 'notFound' });
  await device.dispose();
});
