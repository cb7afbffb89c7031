/*
 * Lets devices with wrong clocks do ordinary shop work, syncs them and checks the times that end
 * up in the databases. In the first test the clock is wrong from the start and is corrected by a
 * sync before anything is written. In the second it is changed after a sync, so the work is
 * already stamped wrongly when it is sent.
 */
import { expect, it } from 'vitest';
import { newId } from '#core/data/new-id.ts';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { payments } from '#core/db/tables/payments.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { syncEngineProvider } from '#core/sync/sync-providers.ts';
import { clockProvider } from '#core/time/clock.ts';
import { addDays, dayOf, instantAt } from '#core/time/day.ts';
import { DAY, HOUR } from '#core/time/durations.ts';
import { todayProvider } from '#core/time/now.ts';
import { defaultZone } from '#core/time/zone.ts';
import { emptyIntake } from '#features/cases/data/intake/intake-form-state.ts';
import { saveIntake } from '#features/cases/data/intake/save-intake.ts';
import { saveRepair } from '#features/cases/data/intake/save-repair.ts';
import { cancelCase } from '#features/cases/data/workflow/cancel.ts';
import { recordContact } from '#features/cases/data/workflow/record-contact.ts';
import { answerQuote, sendQuote } from '#features/quotes/data/write/move-quote.ts';
import { createQuote } from '#features/quotes/data/write/save-quote.ts';
import { someQuote, someRules } from '#features/quotes/testing/some-quote.ts';
import { recordSale } from '#features/sales/data/record-sale.ts';
import { voidSale } from '#features/sales/data/void-sale.ts';
import { someSale } from '#features/sales/testing/some-sale.ts';
import { misdatedRows } from '../testing/checks/misdated-rows.ts';
import { openCounter } from '../testing/open-counter.ts';
import { minute, testShop } from '../testing/test-shop.ts';

// A whole day either way: uncorrected, the deposit would be counted on the day before or after.
it.each([24 * 60 * minute, -24 * 60 * minute])(
  'counts money on its day, with a clock wrong by %d ms',
  async (ahead) => {
    const shop = await testShop();
    const counter = shop.newDevice(ahead);
    const other = shop.newDevice();
    await shop.signIn(counter, 'owner');
    const engine = counter.read(syncEngineProvider);
    await engine.requestSync();
    // Nothing may be written before both clocks agree, or the deposit would still carry the wrong
    // time.
    await expect.poll(() => counter.read(clockProvider)()).toBe(other.read(clockProvider)());
    expect(counter.read(todayProvider)).toBe(other.read(todayProvider));

    const [device] = emptyIntake().devices;
    const devices = [{ ...device!, problemText: 'Écran cassé' }];
    const customer = { phone: '0555123456', name: 'Zoé' };
    const deposit = { deposit: '2000', depositMethod: 'card_tpe' } as const;
    await saveRepair(counter, { ...emptyIntake(), ...customer, ...deposit, devices });
    await engine.requestSync();
    // The deposit typed as 2000 is stored as 200000, and this amount picks out its payment.
    const taken = await shop.context.database.all(
      sql`SELECT * FROM ${payments} WHERE amount = 200000 ORDER BY created_at DESC LIMIT 1`,
      payments,
    );
    // The other device's clock was never shifted, so it serves as the right time.
    expect(taken).toMatchObject([{ receivedAt: other.read(clockProvider)() }]);
    await engine.stop();
  },
);

it.each([
  ['years ago, by an empty battery', -2500 * DAY],
  ['the day after tomorrow', 2 * DAY],
  ['an hour too late', HOUR],
])(
  'dates all work by the right time where somebody set the clock after the last sync: to %s',
  async (_, ahead) => {
    const counter = await openCounter();
    const bench = counter.beside('karim');
    const { device } = bench;
    const { writer } = device;
    // Leaves the server with a time at which this device last synced, while its clock was still
    // right.
    await device.sync('good');
    counter.pass(HOUR / 2);
    const start = counter.now();
    const intake = { customer: { name: 'Zoé', phone: '+213555123456' }, devices: [{ problem: 'Écran' }] };
    const takeIn = async (phone: string) => {
      // Reckoned from the device's own clock, so a wrong clock also misplaces the promise: two
      // days ahead, it falls on 18:00 three days from the real today.
      const promisedAt = instantAt(addDays(dayOf(device.now()), 1), '18:00');
      const customer = { name: 'Zoé', phone };
      const repair = { ...intake, customer, id: newId(), priority: 'normal', promisedAt } as const;
      return (await writer.transaction(saveIntake, repair, { currency: 'DZD', isOffline: true })).caseId;
    };
    // Made while the clock is right but sent together with the later work, so the correction must
    // leave this repair's times alone.
    const before = await takeIn('+213555123456');
    const { receivedAt } = await bench.read(cases, before);
    counter.pass(5 * HOUR);
    await device.setClock(ahead);
    const caseId = await takeIn('+213555123457');
    const call = { channel: 'call', outcome: 'reached', context: 'other', note: '' } as const;
    await writer.transaction(recordContact, { caseId, contact: call });
    await writer.transaction(cancelCase, { caseId, reason: 'duplicate' });
    const sale = someSale({ id: newId(), tenders: [{ method: 'cash', amount: 500 }] });
    await writer.transaction(recordSale, sale);
    await writer.transaction(voidSale, { id: sale.id, reason: 'Erreur', zone: defaultZone });
    // The rules take the device's day, as does the answer below, so the quote's dates start out as
    // wrong as the clock.
    const rules = someRules({}, { today: dayOf(device.now()) });
    const quoteId = await writer.transaction(createQuote, someQuote({}, rules), rules);
    await writer.transaction(sendQuote, quoteId);
    const answer = {
      quoteId,
      isAccepted: true,
      channel: 'visit',
      reason: '',
      today: dayOf(device.now()),
    } as const;
    await writer.transaction(answerQuote, answer);
    counter.pass(HOUR);
    // Taken from the right time. The first repair was promised six hours earlier, so both moments
    // have to lie on the same day for the comparison below to hold.
    const tomorrow = instantAt(addDays(dayOf(counter.now()), 1), '18:00');
    // The bench goes first to hand over its work, which the counter can then fetch. Its second
    // turn brings it what the server holds by then.
    for (const { device } of [bench, counter, bench]) await device.sync('good');

    // All three copies are checked, because a wrong time could be put right on the server and
    // remain on a device.
    for (const { database } of [counter.server, bench.device, counter.device]) {
      expect(await misdatedRows(database, { start, end: counter.now() })).toEqual([]);
    }
    expect(await bench.read(cases, before)).toMatchObject({ receivedAt, promisedAt: tomorrow });
    expect(await bench.read(cases, caseId)).toMatchObject({ status: 'cancelled', promisedAt: tomorrow });
    // Tells most where the clock was set back 2500 days: an end reckoned from that day has to move
    // forward with the rest.
    expect((await bench.read(quotes, quoteId)).validUntil > dayOf(counter.now())).toBe(true);
  },
);
