/*
 * Plays the counter of a repair shop for tests: it opens a simulated counter, stocks it with
 * settings and one customer, and returns functions that run the app's own operations there. A
 * repair is registered, worked on and handed over in that order, and the ids that one function
 * returns are what later ones take. Changes go through `counter.act`, `counter.stock` or the
 * simulated money, which all work on the same counter. Callers give prices and payments in dinars,
 * which are multiplied by 100 before they are passed on.
 */
import type { PaymentMethod } from '#core/codes/payments.ts';
import { newId } from '#core/data/new-id.ts';
import { sql } from '#core/db/sql.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { tenantSettings } from '#core/db/tables/tenant-settings.ts';
import { dayOf } from '#core/time/day.ts';
import { defaultZone } from '#core/time/zone.ts';
import { readCaseDevices } from '#features/cases/data/detail/case-device.ts';
import { setExtraFees } from '#features/cases/data/edits/edit-prices.ts';
import { saveIntake } from '#features/cases/data/intake/save-intake.ts';
import { cancelCase } from '#features/cases/data/workflow/cancel.ts';
import { handOverCase } from '#features/cases/data/workflow/hand-over.ts';
import { moveCaseStatus } from '#features/cases/data/workflow/move-case-status.ts';
import { recordCustomerDecision } from '#features/cases/data/workflow/record-decision.ts';
import { reopenCase } from '#features/cases/data/workflow/reopen.ts';
import { returnableDevices } from '#features/cases/data/workflow/returnable-devices.ts';
import { saveDiagnosis } from '#features/cases/data/workflow/save-diagnosis.ts';
import { recordCasePayment } from '#features/payments/data/record-case-payment.ts';
import { recordSale } from '#features/sales/data/record-sale.ts';
import { voidSale } from '#features/sales/data/void-sale.ts';
import { someSale } from '#features/sales/testing/some-sale.ts';
import { changeSettings } from '../../store/change-settings.ts';
import { openCounter } from '../open-counter.ts';
import { simulatedMoney } from '../simulated-money.ts';

const reason = 'Erreur de caisse';
const manual = { reference: '', note: '' };

/**
 * What becomes of one device: its price in dinars, or the customer's refusal.
 */
type Price = number | 'refused';

/**
 * A shop with one customer, and functions for what happens at its counter. Amounts are in dinars.
 *
 *     const id = await shop.repair(6000, 'refused');
 *     await shop.pay(id, 2000);
 */
export async function openShop(settings: Readonly<Record<string, unknown>> = {}) {
  const counter = await openCounter();
  const { device } = counter;
  const money = simulatedMoney({ api: device.api('good'), database: device.database });
  const customerId = await counter.stock(async (shop) => {
    // The caller's settings are spread last, so they can replace the default given here, too.
    const values = JSON.stringify({ 'sales.void_same_day_only': false, ...settings });
    await shop.create(tenantSettings, { section: 'shop', values });
    return shop.create(customers, { name: 'Amine Toumi' });
  });

  function devicesOf(caseId: string) {
    // A repair that was brought back also has devices of earlier cycles. Without this condition
    // they would be diagnosed again and shift the prices.
    const isCurrent = sql`cycle = (SELECT current_cycle FROM ${cases} WHERE id = ${caseId})`;
    // The order matters, because `work` pairs devices with prices by position.
    const current = sql`SELECT * FROM ${caseItems} WHERE case_id = ${caseId} AND ${isCurrent} ORDER BY item_index`;
    return device.database.all(current, caseItems);
  }

  /** Works on the repair until its devices are ready to be collected. */
  async function work(caseId: string, prices: readonly Price[]): Promise<void> {
    // Needs one price for each device of the current cycle: with `[6000, 'refused']` the first
    // device costs 6000 and the second is refused. A missing price would go unnoticed here and
    // turn into NaN below.
    const items = (await devicesOf(caseId)).map(({ id: itemId }, index) => ({
      itemId,
      price: prices[index]!,
    }));
    const found = {
      diagnosis: 'Oxydé',
      proposedRepair: 'Écran',
      notRepairable: false,
      notRepairableReason: '',
    };
    const entries = items.map(({ itemId, price }) => {
      // A refused device is still offered at a price, 900 dinars, so that there is something to
      // refuse. It is written as 90000, and a price of 6000 as 600000.
      const proposedPrice = (price === 'refused' ? 900 : price) * 100;
      return { ...found, itemId, laborPrice: proposedPrice, proposedPrice };
    });
    const answers = items.map(({ itemId, price }) => ({ itemId, isAccepted: price !== 'refused' }));
    // The diagnosis brings the prices that the decision answers, so it has to be saved first.
    await counter.act((tx) => saveDiagnosis(tx, { caseId, entries, canSetPrice: true }));
    await counter.act((tx) => recordCustomerDecision(tx, { caseId, entries: answers }));
    // When nothing was accepted there is nothing to repair, and the moves below are left out. A
    // single accepted device is enough to go through them.
    if (prices.every((price) => price === 'refused')) return;
    // Each move is awaited before the next starts, as every status builds on the one before it.
    for (const to of ['in_progress', 'completed', 'ready_for_pickup'] as const) {
      await counter.act((tx) => moveCaseStatus(tx, { caseId, to }));
    }
  }

  // Debt is allowed, so a test can deliver a repair first and take the money for it later, or
  // never.
  async function handOver(caseId: string): Promise<void> {
    const today = dayOf(counter.now(), defaultZone);
    await counter.act((tx) => handOverCase(tx, { caseId, leavesDebt: true, today }));
  }

  /** Takes in a repair that nobody has looked at yet. */
  async function register(devices = 1): Promise<string> {
    // The id is made here rather than read back, so that it can be returned once the intake is
    // saved.
    const id = newId(counter.now());
    const broken = Array.from({ length: devices }, () => ({ problem: 'Écran cassé' }));
    const intake = { id, customer: { id: customerId }, devices: broken, priority: 'normal' } as const;
    await counter.act((tx) => saveIntake(tx, intake, { currency: 'DZD', isOffline: false }));
    return id;
  }

  async function takeIn(...prices: readonly Price[]): Promise<string> {
    // The number of prices sets the number of devices: `takeIn(3000, 'refused')` registers two.
    // The repair is then ready but not handed over, which is what `repair` adds.
    const id = await register(prices.length);
    await work(id, prices);
    return id;
  }

  return {
    counter,
    customerId,
    register,
    takeIn,
    work,
    handOver,
    async repair(...prices: readonly Price[]): Promise<string> {
      const id = await takeIn(...prices);
      await handOver(id);
      return id;
    },
    /** Reopens the repair with all devices. Those with a price are repaired again. */
    async bringBack(caseId: string, ...prices: readonly Price[]): Promise<void> {
      const devices = returnableDevices(await readCaseDevices(device.database, caseId));
      const itemIds = devices.map(({ id }) => id);
      const because = { reason: 'same_problem', laborFree: false, isOutOfWarrantyConfirmed: true } as const;
      const today = dayOf(counter.now(), defaultZone);
      await counter.act((tx) => reopenCase(tx, { caseId, itemIds, ...because, today }));
      // Prices must match the reopened devices in number and order. Without any, the repair stays
      // as the reopening left it.
      if (prices.length > 0) await work(caseId, prices);
    },
    cancel: (caseId: string) => counter.act((tx) => cancelCase(tx, { caseId, reason: 'created_by_mistake' })),
    set: (changes: Readonly<Record<string, unknown>>) =>
      counter.stock((shop) => changeSettings(shop, 'shop', changes)),
    async charge(caseId: string, amount: number): Promise<void> {
      const fee = { id: newId(), type: 'delivery', label: 'Taxi', amount: amount * 100 } as const;
      await counter.act((tx) => setExtraFees(tx, caseId, [fee], []));
    },
    async pay(caseId: string, amount: number, method: PaymentMethod = 'cash'): Promise<string> {
      // The id is returned so that a test can pass it to `reverse` later.
      const payment = { id: newId(), caseId, amount: amount * 100, method, type: 'partial' } as const;
      await counter.act((tx) => recordCasePayment(tx, payment));
      return payment.id;
    },
    /** Pays everything that the customer owes. The rest becomes credit. */
    async payOnAccount(amount: number, method: PaymentMethod = 'cash'): Promise<string> {
      const id = newId();
      // Unlike `pay`, this names the customer but no repair, so the caller doesn't decide which
      // repairs the money covers.
      await money.takeFromCustomer({ ...manual, customerId, amount: amount * 100, method }, id);
      return id;
    },
    async refund(caseId: string, amount: number, method: PaymentMethod = 'cash'): Promise<void> {
      const refund = { customerId, caseId, amount: amount * 100, method, reason, reference: '' };
      await money.refund(refund, newId());
    },
    reverse: (paymentId: string) => money.reverse(paymentId, reason, newId()),
    writeOff: (caseId: string, amount: number) => money.writeOff(caseId, amount * 100, reason, newId()),
    writeOffAll: () => money.writeOffAll(customerId, reason, newId()),
    async sell(unitPrice: number): Promise<string> {
      // One line, sold to the shop's only stocked customer. The returned id is what `takeBack`
      // needs.
      const sale = someSale({ id: newId(), customerId, lines: [{ unitPrice: unitPrice * 100 }] });
      await counter.act((tx) => recordSale(tx, sale));
      return sale.id;
    },
    takeBack: (saleId: string) =>
      counter.act((tx) => voidSale(tx, { id: saleId, reason, zone: defaultZone })),
  };
}

/**
 * Derived from the function, so a helper added to the returned object appears here by itself.
 */
export type OpenShop = Awaited<ReturnType<typeof openShop>>;
