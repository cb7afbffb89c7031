/*
 * Simulates thirty days of a shop for four seeds and expects no fault from any of them. Every four
 * hours the server writes its reminders, then a few weighted random events change repairs, prices,
 * numbers and customers on the device or the server. Each text that reaches a customer passes
 * through `hear`, which checks it against the server's rows and notes the time in `told`. A last
 * sweep compares `told` with `readyAt` to find who was never reminded. Faults are collected, not
 * thrown, so a failure shows all that a seed brought up.
 */
import { expect, it } from 'vitest';
import { newId } from '#core/data/new-id.ts';
import { sql } from '#core/db/sql.ts';
import { branches } from '#core/db/tables/branches.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { customers } from '#core/db/tables/customers.ts';
import { messageTemplates } from '#core/db/tables/message-templates.ts';
import { tenantSettings } from '#core/db/tables/tenant-settings.ts';
import { someViewer } from '#core/shop/some-viewer.ts';
import { DAY, HOUR } from '#core/time/durations.ts';
import { defaultZone } from '#core/time/zone.ts';
import { recordContact } from '#features/cases/data/workflow/record-contact.ts';
import { createCustomerOnlineApi } from '#features/customers/data/customer-online-api.ts';
import type { PhoneInput } from '#features/customers/data/customer-phones.ts';
import { readCustomerProfile } from '#features/customers/data/customer-profile.ts';
import { createCustomer, updateCustomer } from '#features/customers/data/save-customer.ts';
import { prepareMessage } from '#features/messages/data/prepare/prepare-message.ts';
import { markOpened, recordMessage } from '#features/messages/data/record-message.ts';
import { listWaitingMessages } from '#features/messages/data/waiting-messages.ts';
import { waitingRemindersWith } from '#features/messages/data/waiting-reminders.ts';
import { recordCasePayment } from '#features/payments/data/record-case-payment.ts';
import { serverContext } from '../context.ts';
import { inShop } from '../in-shop.ts';
import { Random } from '../sample/random.ts';
import { openCounter } from '../testing/open-counter.ts';
import { simulatedAction } from '../testing/simulated-action.ts';
import { writeReminders } from './reminders.ts';

const shop = { tenantId: 'shop', name: 'Atlas', locale: 'fr', zone: defaultZone, trackingOrigin: '' };
/**
 * In milliseconds here; the setting below wants days, so it is divided by DAY and stored as 2.
 */
const patience = 2 * DAY;
const branchIds = ['centre', 'port'];

/** How often each thing happens in comparison with the others. */
const habitsOfMonth = {
  takeIn: 6,
  finish: 8,
  correctPrice: 3,
  pay: 4,
  collect: 2,
  reachStranger: 1,
  correctNumber: 3,
  merge: 0.3,
  call: 1,
  writeByHand: 1,
  sendWaiting: 1,
};

/**
 * A month of repairs, prices, payments, numbers and merges. Returns what customers heard wrongly, twice or never of devices
 * that they had forgotten.
 */
async function liveThroughMonth(seed: number): Promise<string[]> {
  const random = new Random(seed);
  const counter = await openCounter();
  const { device, act, server } = counter;
  const read = server.database;
  const faults: string[] = [];
  /** When the customer of a repair was last told that it waits, by the repair's id. */
  const told = new Map<string, number>();
  // Phone numbers and case references share this counter, so neither repeats within a month. The
  // first number is +213550000001.
  let numbers = 0;
  const number = (isPrimary = true): PhoneInput => ({
    phone: `+2135500${String(++numbers).padStart(5, '0')}`,
    label: 'mobile',
    isPrimary,
    isWhatsapp: random.chance(0.7),
  });
  await counter.stock(async (rows) => {
    for (const id of branchIds) await rows.create(branches, { id, name: id, isDefault: id === 'centre' });
    // Drawn once per seed, so the gateway setting stays the same for the whole month.
    const values = JSON.stringify({ 'messages.gateway_sms': random.chance(0.5) });
    await rows.create(tenantSettings, { section: 'messages', values });
    const days = JSON.stringify({ 'cases.uncollected_reminder_days': patience / DAY });
    await rows.create(tenantSettings, { section: 'cases', values: days });
    for (const channel of ['sms', 'whatsapp'] as const) {
      // `hear` takes texts apart by this shape, so the two have to change together. Both channels
      // use it because a text may come from either.
      const body = '{ref} : {balance}';
      await rows.create(messageTemplates, { event: 'uncollected_reminder', locale: 'fr', channel, body });
    }
  });

  /** Notes what a customer has just read, and whether it was so. */
  async function hear(to: string, body: string): Promise<void> {
    // A number that was deleted finds no owner and counts as wrong, just like a flagged one.
    const [owner] = await read.all(
      sql`SELECT * FROM ${customerPhones} WHERE phone = ${to} AND deleted_at IS NULL`,
      customerPhones,
    );
    if (!owner || owner.flaggedWrongNumberAt !== null) faults.push(`${body} went to a wrong number`);
    // For example, "MNT-3, MNT-7 : 1 500" gives two references and the sum "1 500".
    const [references = '', sum = ''] = body.split(' : ');
    let due = 0;
    for (const reference of references.split(', ')) {
      const repair = await read.first(sql`SELECT * FROM ${cases} WHERE reference = ${reference}`, cases);
      if (repair?.status !== 'ready_for_pickup' || repair.customerId !== owner?.customerId) {
        faults.push(`${reference} does not wait for whoever was reminded of it`);
        // A repair that should not have been named adds nothing to the sum and is not noted as
        // told.
        continue;
      }
      // A price that was lowered after a payment can leave a negative balance. It counts as zero,
      // so that it does not reduce what is due for another repair in the same text.
      due += Math.max(0, repair.balance);
      // Being told at or after `readyAt` means that the customer already knows of this wait.
      if ((told.get(repair.id) ?? 0) >= repair.readyAt!) faults.push(`${reference} was told twice`);
      told.set(repair.id, counter.now());
    }
    // Only digits are compared, without separators and currency: balances of 100_000 and 50_000
    // must read as 1500.
    if (sum.replace(/\D/g, '') !== String(due / 100)) faults.push(`${body}, but ${due / 100} were due`);
  }

  const context = serverContext({
    database: read,
    now: server.now,
    // `pending` is declared further down. That works because the function reads it only when a
    // line is logged, which happens after the declaration has run.
    log: (line) => pending.push(line),
  });
  const pending: string[] = [];
  async function remind(): Promise<void> {
    await writeReminders(context, 'shop', '');
    // `writeReminders` logs before it returns, so all its texts are here by now. `splice(0)`
    // empties the list, and no text is heard again in the next round.
    for (const line of pending.splice(0)) {
      // A line of any other form gives no match, and the destructuring throws, which fails the
      // test.
      const [, to = '', body = ''] = /^SMS to (\S+): (.*)$/.exec(line)!;
      await hear(to, body);
    }
    await counter.sync();
  }

  // Picks from what the device knows, not the server. The events give up quietly when nothing
  // fits.
  const one = async (where = sql`1`) => {
    const found = await device.database.all(
      sql`SELECT * FROM ${cases} WHERE deleted_at IS NULL AND ${where} ORDER BY id`,
      cases,
    );
    return found.length > 0 ? random.pick(found) : undefined;
  };
  const someCustomer = async () => {
    const all = await counter.all(customers);
    return all.length > 0 ? random.pick(all) : undefined;
  };
  const isReady = sql`status = 'ready_for_pickup'`;
  /** What a member of one branch sees. */
  const seenFrom = (branchId: string | null) => sql`c.branch_id = ${branchId}`;
  // Work done on the server is synced at once, because the next event chooses from the device's
  // rows.
  const onServer = async (work: Parameters<typeof inShop<unknown>>[2]) => {
    await inShop(server, 'shop', work);
    await counter.sync();
  };

  const events = {
    async takeIn() {
      // Customers who come back gather several repairs, which is what leads to texts with more
      // than one reference.
      const known = random.chance(0.6) ? await someCustomer() : undefined;
      const phones = [number(), ...(random.chance(0.4) ? [number(false)] : [])];
      const price = 10_000 * random.between(1, 90);
      await act(async (tx) => {
        const customerId = known?.id ?? (await createCustomer(tx, { name: 'Amel', phones }));
        const caseId = newId();
        const at = { receivedAt: tx.now, statusChangedAt: tx.now, status: 'pending' } as const;
        const names = { reference: `MNT-${++numbers}`, trackingToken: caseId, currency: 'DZD' };
        const branchId = random.pick(branchIds);
        await tx.create(cases, { ...names, ...at, customerId, branchId }, { id: caseId });
        const item = { itemIndex: 1, cycle: 1, labelCode: 'x', reportedProblem: 'x', caseCycleId: caseId };
        await tx.create(caseItems, { ...item, caseId, proposedPrice: price });
      });
    },
    async finish() {
      const repair = await one(sql`status = 'pending'`);
      const ready = {
        status: 'ready_for_pickup',
        readyAt: counter.now(),
        statusChangedAt: counter.now(),
      } as const;
      if (!repair) return;
      // Only prices and the status are written here. The balance that `hear` checks is not set by
      // any event directly.
      await onServer(async (rows) => {
        for (const { id, proposedPrice } of await rows.find(caseItems, sql`case_id = ${repair.id}`))
          await rows.update(caseItems, id, { decision: 'accepted', agreedPrice: proposedPrice });
        await rows.update(cases, repair.id, ready);
      });
      // Nobody speaks of what else the customer has forgotten.
      const contact = { channel: 'sms', outcome: 'reached', context: 'ready' } as const;
      // This contact comes before the patience has run out, so it must not replace the reminder.
      // That is why `told` stays untouched here.
      await act((tx) => recordContact(tx, { caseId: repair.id, contact }));
    },
    async correctPrice() {
      const repair = await one(isReady);
      if (!repair) return;
      // May fall below what was already paid.
      const agreedPrice = 10_000 * random.between(1, 90);
      await onServer(async (rows) => {
        for (const { id } of await rows.find(caseItems, sql`case_id = ${repair.id}`))
          await rows.update(caseItems, id, { agreedPrice });
      });
    },
    async pay() {
      const repair = await one(sql`${isReady} AND balance > 0`);
      if (!repair) return;
      // Half the balance is rounded up to a multiple of 100, which keeps the sums in `hear` whole:
      // 2_500 / 200 is 12.5, so 1_300 is paid.
      const amount = random.chance(0.5) ? repair.balance : Math.ceil(repair.balance / 200) * 100;
      const payment = { caseId: repair.id, amount, method: 'card_tpe', type: 'partial' } as const;
      await act((tx) => recordCasePayment(tx, { ...payment, id: newId() }));
    },
    async collect() {
      const repair = await one(isReady);
      // A reminder may still be queued for this repair. If it were sent after this, `hear` would
      // report it.
      if (repair) await onServer((rows) => rows.update(cases, repair.id, { status: 'delivered' }));
    },
    async reachStranger() {
      const phones = await counter.all(customerPhones);
      // Any number may be picked, also one that is not primary or is already flagged.
      const phone = phones.length > 0 ? random.pick(phones) : undefined;
      const repair = phone && (await one(sql`customer_id = ${phone.customerId}`));
      if (!repair) return;
      const contact = { channel: 'call', outcome: 'wrong_number', context: 'ready' } as const;
      await act((tx) =>
        recordContact(tx, { caseId: repair.id, contact: { ...contact, phoneUsed: phone.phone } }),
      );
    },
    async correctNumber() {
      const customer = await someCustomer();
      const known =
        customer && (await readCustomerProfile(device.database, { tenantId: 'shop' }, customer.id));
      if (!known) return;
      const isWrong = (phone: object) =>
        'flaggedWrongNumberAt' in phone && phone.flaggedWrongNumberAt !== null;
      // Flagged numbers are replaced by new ones that keep their primary mark, and the others are
      // passed on as they are.
      const phones = known.phones.map((phone) => (isWrong(phone) ? number(phone.isPrimary) : phone));
      await act((tx) => updateCustomer(tx, known.id, { ...known, phones }));
    },
    async merge() {
      const [kept, twin] = [await someCustomer(), await someCustomer()];
      // Both picks may hit the same customer, and then there is nothing to merge.
      if (!kept || !twin || kept.id === twin.id) return;
      const api = createCustomerOnlineApi(
        simulatedAction({ api: device.api('good'), database: device.database }),
      );
      await api.merge(await api.previewMerge(kept.id, twin.id), new Map(), newId());
      await counter.sync();
    },
    async call() {
      const repair = await one(sql`${isReady} AND ready_at < ${counter.now() - patience}`);
      if (!repair) return;
      const waiting = await waitingRemindersWith(device.database, repair.id, seenFrom(repair.branchId));
      if (waiting.length === 0) return;
      const contact = { channel: 'call', outcome: 'reached', context: 'ready' } as const;
      await act((tx) => recordContact(tx, { caseId: repair.id, contact }));
      // The call is recorded for one repair but covers all that wait with it in this branch. A
      // later text about any of them would be reported as told twice.
      for (const { caseId } of waiting) told.set(caseId!, counter.now());
    },
    async writeByHand() {
      const repair = await one(isReady);
      const waiting = repair
        ? await waitingRemindersWith(device.database, repair.id, seenFrom(repair.branchId))
        : [];
      // The repair itself must still be waiting for a reminder, otherwise this text would tell its
      // customer twice.
      if (!repair || !waiting.some(({ caseId }) => caseId === repair.id)) return;
      // This list contains the repair itself too. If the text named it twice, `hear` would take
      // the second mention for a repetition.
      const alsoAbout = waiting.flatMap(({ caseId }) => caseId ?? []);
      const wanted = {
        caseId: repair.id,
        alsoAbout,
        event: 'uncollected_reminder',
        now: counter.now(),
      } as const;
      const message = (await prepareMessage(device.database, shop, wanted))!;
      const [to] = message.recipients;
      if (!to) return;
      const { body } = message.texts.sms;
      // Checked before the message is recorded, so that the rows are still as they were when the
      // text was written.
      await hear(to, body);
      const sent = { message, to, body, channel: 'sms', transport: 'copy', offline: false } as const;
      await act((tx) => recordMessage(tx, sent));
    },
    async sendWaiting() {
      const writing = { shop, now: counter.now };
      // One run covers the messages of a single random branch, and the others stay queued.
      const viewer = someViewer({ branchIds: [random.pick(branchIds)] });
      for (const message of await listWaitingMessages(device.database, viewer, writing)) {
        await hear(message.to, message.body);
        // Marking the message takes it off the waiting list, so the next run does not send it
        // again.
        await act((tx) => markOpened(tx, { ...message, offline: false }));
      }
    },
  };
  const habits = Object.entries(habitsOfMonth).map(([name, weight]) => ({
    weight,
    work: events[name as keyof typeof events],
  }));

  for (let hour = 0; hour < 30 * 24; hour += 4) {
    // Time passes first, so the reminders see waits that ran out since the last round. There are
    // 180 rounds.
    counter.pass(4 * HOUR);
    await remind();
    for (let more = random.below(4); more > 0; more--) await random.pickWeighted(habits).work();
  }
  // Catches what the events of the last round changed, such as a corrected number.
  await remind();
  // Each round picks a branch at random, so several are needed to make it likely that both get
  // their turn.
  for (let round = 0; round < 9; round++) await events.sendWaiting();
  for (const { id, reference, readyAt, customerId } of await counter.all(cases)) {
    const repair = await counter.read(cases, id);
    // Repairs that were collected, or whose patience has not run out, need no reminder.
    if (repair.status !== 'ready_for_pickup' || readyAt! > counter.now() - patience) continue;
    const own = (await counter.all(customerPhones)).filter((phone) => phone.customerId === customerId);
    const canHear = own.some(({ flaggedWrongNumberAt }) => flaggedWrongNumberAt === null);
    // A customer whose numbers are all flagged cannot be reached and is no fault. Being told
    // before the current `readyAt` does not count.
    if (canHear && !((told.get(id) ?? 0) >= readyAt!)) faults.push(`${reference} was never told`);
  }
  // A refusal that the counter met during the month counts as a fault as well.
  const refusal = await counter.refusal();
  return refusal ? [...faults, refusal] : faults;
}

it.each([1, 2, 3, 4])(
  'tells each customer once what they forgot, at their number, with what is due: %i',
  async (seed) => {
    expect(await liveThroughMonth(seed)).toEqual([]);
  },
);
