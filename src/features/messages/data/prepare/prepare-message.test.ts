/*
 * Checks the finished texts of messages, from rows in a test database to the sentence that the
 * customer reads. Most tests store a customer, a repair and its devices, call prepareMessage and
 * look at the SMS body; the one about documents calls renderWithDocument with a stub for the link.
 * Amounts are stored in centimes, so 200,000 is read as 2 000 DA. The instants are small numbers,
 * which only matter in relation to each other.
 */
import { expect, it } from 'vitest';
import type { MessageEvent } from '#core/codes/contacts.ts';
import { sql } from '#core/db/sql.ts';
import type { NewRow, PartialRow } from '#core/db/table.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { deviceCategories } from '#core/db/tables/device-categories.ts';
import { messageTemplates } from '#core/db/tables/message-templates.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { someRow } from '#core/db/test-database.ts';
import type { Language } from '#core/l10n/text.ts';
import { testWriter } from '#core/sync/test-writer.ts';
import { DAY } from '#core/time/durations.ts';
import { defaultZone } from '#core/time/zone.ts';
import { prepareMessage, renderWithDocument } from './prepare-message.ts';

/**
 * Has no locale, so each test adds one when it spreads this object.
 */
const shop = { tenantId: 'shop', name: 'Atlas', zone: defaultZone, trackingOrigin: '' };

/** The message about a repair of two devices for 6,000 DA, of which 2,000 were paid and the rest written off. */
async function written(
  event: MessageEvent,
  smsLocale: Language,
  repair: PartialRow<typeof cases> = {},
): Promise<string | undefined> {
  const { db } = testWriter();
  const device = { caseId: 'c', cycle: 1 };
  // The paidTotal of 600,000 includes the 400,000 written off, which leaves 200,000 of real money.
  // Payment q arrives at 5, the very instant at which cycle 2 opens, and p at 4, just before it.
  // This tells apart what was received in each visit.
  await db.batch([
    someRow(customers, { id: 'k', name: 'Amel', smsLocale }),
    someRow(cases, { id: 'c', customerId: 'k', reference: 'ATL-1', paidTotal: 600_000, ...repair }),
    someRow(caseCycles, { id: 'back', caseId: 'c', number: 2, openedAt: 5 }),
    someRow(caseItems, { ...device, id: 'a', itemIndex: 1, brand: 'Samsung' }),
    someRow(caseItems, { ...device, id: 'b', itemIndex: 2, brand: 'iPad' }),
    someRow(payments, { id: 'p', caseId: 'c', type: 'partial', amount: 150_000, receivedAt: 4 }),
    someRow(payments, { id: 'q', caseId: 'c', type: 'partial', amount: 50_000, receivedAt: 5 }),
    someRow(payments, { id: 'loss', caseId: 'c', type: 'write_off', amount: 400_000 }),
    someRow(paymentAllocations, { id: 'x', caseId: 'c', paymentId: 'p', amount: 150_000 }),
    someRow(paymentAllocations, { id: 'z', caseId: 'c', paymentId: 'q', amount: 50_000 }),
    someRow(paymentAllocations, { id: 'y', caseId: 'c', paymentId: 'loss', amount: 400_000 }),
  ]);
  // Without a locale of the shop, the language can only come from the customer's smsLocale.
  const locale = { ...shop, locale: undefined };
  const message = await prepareMessage(db, locale, { caseId: 'c', event, now: 0 });
  return message?.texts.sms.body;
}

it.each([true, false])(
  'links to the documents of a repair that its customer may follow: %s',
  async (trackingEnabled) => {
    // The shop's own template has the document link as its only placeholder, so the result depends
    // on trackingEnabled alone.
    const { db } = testWriter();
    await db.batch([
      someRow(cases, { id: 'c', customerId: 'k', trackingEnabled }),
      someRow(messageTemplates, {
        id: 't',
        tenantId: 'shop',
        event: 'ready_for_pickup',
        channel: 'sms',
        locale: 'fr',
        body: 'Prêt. {document_link}',
      }),
    ]);
    // The language is given, so no customer is needed to choose one, and none is stored.
    const asked = { caseId: 'c', event: 'ready_for_pickup', language: 'fr', channel: 'sms', now: 0 } as const;
    const written = await renderWithDocument(db, { ...shop, locale: undefined }, asked, () => 'LINK');
    expect(written?.includes('LINK')).toBe(trackingEnabled);
  },
);

// The phrase for several devices is a singular noun, so the verb after it stays singular: "est
// prêt", "is ready". The Arabic phrase names the devices without their count.
it('speaks of several devices as one thing, as its sentences do', async () => {
  expect(await written('ready_for_pickup', 'fr')).toContain(
    'votre lot de 2 appareils (Samsung, iPad) est prêt',
  );
  expect(await written('ready_for_pickup', 'en')).toContain('your set of 2 devices (Samsung, iPad) is ready');
  expect(await written('ready_for_pickup', 'ar')).toContain('طقم الأجهزة (Samsung, iPad) الخاص بك جاهز');
});

it('calls a device of unknown make by its kind, in the language of the customer', async () => {
  const { db } = testWriter();
  // The device has no brand or model, so its category has to name it. The plain name is French and
  // the Arabic one is only in nameI18n, which shows that the translation is used.
  const nameI18n = JSON.stringify({ fr: 'Télévision', ar: 'تلفاز' });
  await db.batch([
    someRow(customers, { id: 'k', name: 'Amel', smsLocale: 'ar' }),
    someRow(cases, { id: 'c', customerId: 'k' }),
    someRow(deviceCategories, { id: 'tv', name: 'Télévision', nameI18n }),
    someRow(caseItems, { id: 'a', caseId: 'c', cycle: 1, itemIndex: 1, deviceCategoryId: 'tv' }),
  ]);
  const wanted = { caseId: 'c', event: 'case_received', now: 0 } as const;
  // The shop's locale is French, yet the text is Arabic, because the customer's language comes
  // first.
  const message = await prepareMessage(db, { ...shop, locale: 'fr' }, wanted);
  expect(message?.texts.sms.body).toContain('تم استلام تلفاز الخاص بك');
});

it('names all that a customer has forgotten in one reminder, since the first of it was ready', async () => {
  const { db } = testWriter();
  // The id also serves as the brand, so the text shows which repair a name came from.
  const repair = (id: string, day: number) => [
    someRow(cases, { id, customerId: 'k', readyAt: day * DAY }),
    someRow(caseItems, { id, caseId: id, cycle: 1, itemIndex: 1, brand: id }),
  ];
  await db.batch([
    someRow(customers, { id: 'k', name: 'Amel', smsLocale: 'fr' }),
    ...repair('Samsung', 2),
    ...repair('iPad', 1),
  ]);
  const event = 'uncollected_reminder';
  // The iPad was ready on day 1 and the Samsung on day 2, so on day 9 the older one gives 9 - 1 =
  // 8 days. The Samsung is still named first, as it belongs to the main repair.
  const wanted = { caseId: 'Samsung', alsoAbout: ['iPad'], event, now: 9 * DAY } as const;
  const message = await prepareMessage(db, { ...shop, locale: undefined }, wanted);
  expect(message?.texts.sms.body).toBe(
    'Bonjour Amel, votre lot de 2 appareils (Samsung, iPad) vous attend depuis 8 jours chez Atlas.',
  );
});

it('reminds a customer of a device that was never ready, as they refused its price, without counting days', async () => {
  // Without readyAt the value for days is empty, and the sentence has to do without the part that
  // counts them. The repair has two devices, but a reminder about a single repair just says "votre
  // appareil".
  const refused = { status: 'quote_refused', readyAt: null } as const;
  expect(await written('uncollected_reminder', 'fr', refused)).toBe(
    'Bonjour Amel, votre appareil vous attend chez Atlas.',
  );
  // The Arabic sentence is checked by its end: only the full stop may follow the shop's name.
  expect(await written('uncollected_reminder', 'ar', refused)).toMatch(/لدى Atlas\.$/);
});

it('thanks a customer for what they paid, not for what the shop gave up', async () => {
  // In the first visit, 600,000 less the 400,000 written off makes 2 000 DA.
  expect(await written('payment_received', 'fr')).toBe('Paiement de 2 000 DA reçu pour ATL-1. Merci !');
  // In the second visit only payment q counts, so 50,000 makes 500 DA. The reference then ends in
  // R1, for the first return.
  const back = { currentCycle: 2, currentCycleId: 'back' };
  expect(await written('payment_received', 'fr', back)).toBe(
    'Paiement de 500 DA reçu pour ATL-1-R1. Merci !',
  );
});

it('offers the price that waits for an answer, and gives up only the device that cannot be mended', async () => {
  const { db } = testWriter();
  const device = (id: string, values: Partial<NewRow<typeof caseItems>>) =>
    someRow(caseItems, { id, caseId: 'c', cycle: 1, ...values });
  // The pending device counts with its proposed 800,000, not the agreed 500,000, and the accepted
  // one with its agreed 100,000, not the proposed 90,000. The iPad's 300,000 is left out, as it
  // cannot be repaired, and the last device costs 0. Together this is 900,000, or 9,000 DA.
  await db.batch([
    someRow(customers, { id: 'k', name: 'Amel', smsLocale: 'en' }),
    someRow(cases, { id: 'c', customerId: 'k', reference: 'ATL-1', status: 'inspected' }),
    device('a', { itemIndex: 1, agreedPrice: 500_000, proposedPrice: 800_000, decision: 'pending' }),
    device('b', { itemIndex: 2, agreedPrice: 100_000, proposedPrice: 90_000, decision: 'accepted' }),
    device('c', { itemIndex: 3, proposedPrice: 300_000, decision: 'not_repairable', brand: 'iPad' }),
    device('d', { itemIndex: 4, proposedPrice: 0, decision: 'pending', brand: 'Samsung' }),
  ]);
  // Unlike the helper of the same name above, this one stores nothing, so it can be called again
  // after the repair has changed.
  const written = async (event: MessageEvent) => {
    const wanted = { caseId: 'c', event, now: 0 };
    const message = await prepareMessage(db, { ...shop, locale: undefined }, wanted);
    return message?.texts.sms.body;
  };
  expect(await written('quote_ready')).toContain('is ready: 9,000 DA.');
  // The fee is stored twice, as a line and within the total in extra_fees, and both must say
  // 100,000. Tax is not added to it: 9,000 × 1.19 = 10,710, and 1,000 more makes 11,710.
  const fees = [{ id: 'f', type: 'other', label: 'Express', amount: 100_000 }];
  await db.run(sql`UPDATE ${cases} SET tax_enabled = 1, prices_include_tax = 0, extra_fees = 100000,
    extra_fee_lines = ${JSON.stringify(fees)}`);
  // 9,000 with 19 % of tax, and a fee.
  expect(await written('quote_ready')).toContain('is ready: 11,710 DA.');
  // Four devices are stored, but only the iPad has the decision not_repairable, so it is named
  // alone.
  expect(await written('not_repairable')).toContain('your iPad unfortunately cannot be repaired');
});
