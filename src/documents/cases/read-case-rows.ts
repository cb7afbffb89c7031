import { isGivenUp } from '#core/codes/cases.ts';
import { groupBy, sumOf } from '#core/data/group-by.ts';
import type { Reader } from '#core/db/database.ts';
import { currencyOf } from '#core/money/currency.ts';
import { devicePrice, standingOffer } from '#core/money/device-price.ts';
import { type Besides, readVisitBill, type VisitTerms } from '#core/money/visit-bill.ts';
import { visitsIn } from '#core/money/visits.ts';
import { priceSettingsOf } from '#core/shop/price-settings.ts';
import { readTenantSettings } from '#core/shop/tenant-settings.ts';
import { trackingSetting } from '#core/shop/tracking-link.ts';
import type { OfShop } from '#core/shop/viewer.ts';
import { deviceLabel } from '../device-words.ts';
import type { CaseDocumentsData, DocumentedCycle, DocumentedDevice } from './case-documents-data.ts';
import { seenAtIntake } from './seen-at-intake.ts';
import {
  readCase,
  readDevices,
  readPayments,
  readWork,
  type StoredCase,
  type StoredDevice,
  type StoredWork,
} from './stored-case.ts';
import { countUnheardEndings } from './unheard-endings.ts';

/** The data of a repair as it is stored, before the shop's data is added. */
export interface CaseRows extends Omit<CaseDocumentsData, 'shop' | 'zone' | 'now' | 'trackingLink'> {
  /** Undefined if the customer cannot follow the repair online. */
  readonly trackingToken: string | undefined;
}

/** Reads the data on a device, and on the server for its files. */
export async function readCaseRows(
  read: Reader,
  { tenantId }: OfShop,
  caseId: string,
): Promise<CaseRows | undefined> {
  const repair = await readCase(read, tenantId, caseId);
  if (!repair) return undefined;
  const [devices, payments, settings, work, unheard] = await Promise.all([
    readDevices(read, caseId),
    readPayments(read, repair),
    readTenantSettings(read, tenantId),
    readWork(read, caseId),
    countUnheardEndings(read, caseId),
  ]);
  const { trackingToken, trackingEnabled, ...facts } = repair;
  const currency = currencyOf(repair.currency);
  const prices = priceSettingsOf(settings, currency);
  const cycles = cyclesOf(repair, work.cycles, devices, prices);
  const invoiced = work.cycles.flatMap(({ bill }) => readVisitBill(bill)?.invoiced ?? []);
  const isFollowed = trackingSetting.of(settings) && trackingEnabled && trackingToken !== '';
  return {
    ...facts,
    currency,
    cycles: asHeard(cycles, unheard),
    besidesOffer: besidesOffer(repair, work.cycles, devices, prices),
    quoteVersion: 1 + timesRepriced(work.offers.filter(({ cycle }) => cycle === repair.currentCycle)),
    trackingToken: isFollowed ? trackingToken : undefined,
    devices: devices.map((device) => ({
      ...describe(device, work, usualRate(cycles, device)),
      ...seenAtIntake(device, devices),
      ...invoiced.find(({ id }) => id === device.id),
    })),
    payments,
  };
}

function describe(device: StoredDevice, work: StoredWork, usualTaxRate: number): DocumentedDevice {
  const laborPrice = device.laborFree ? 0 : device.laborPrice;
  const offers = work.offers.filter(({ caseItemId }) => caseItemId === device.id);
  const offer = standingOffer(device, offers);
  const parts = work.parts.filter(({ caseItemId }) => caseItemId === device.id);
  return {
    ...device,
    laborPrice,
    label: deviceLabel(device, device.category),
    taxRateBp: device.taxRateBp ?? usualTaxRate,
    parts: parts.map(({ state, ...part }) => ({
      ...part,
      isUsed: state === 'used',
      amount: part.warrantyFree ? 0 : part.qty * part.sellPrice,
    })),
    offer: offer
      ? { amount: offer.amount, laborPrice: device.laborFree ? 0 : (offer.laborPrice ?? laborPrice) }
      : usualOffer(device, laborPrice),
    offers: offers.map(({ createdAt, amount }) => ({ at: createdAt, amount })),
  };
}

/** The price of a device without a stored offer. Undefined if there is none. */
function usualOffer(device: StoredDevice, laborPrice: number): DocumentedDevice['offer'] {
  const { actualPrice } = device;
  const amount = devicePrice(device) ?? (actualPrice > 0 ? actualPrice : undefined);
  return amount === undefined ? undefined : { amount, laborPrice };
}

/** How often a price was replaced by another. Two members who did not know of each other gave theirs the same version. */
function timesRepriced(offers: StoredWork['offers']): number {
  const ofDevices = [...groupBy(offers, ({ caseItemId }) => caseItemId).values()];
  return sumOf(ofDevices, (its) => Math.max(its[0]!.version, its.length) - 1);
}

/** Marks the last visits that ended as not confirmed yet. */
function asHeard(cycles: readonly DocumentedCycle[], unheard: number): readonly DocumentedCycle[] {
  if (unheard === 0) return cycles;
  const ended = cycles.filter(({ closedAt }) => closedAt !== null).slice(-unheard);
  return cycles.map((cycle) => ({ ...cycle, isUnheard: ended.includes(cycle) }));
}

/** The tax rate of a device that has none of its own yet. */
function usualRate(cycles: readonly DocumentedCycle[], { cycle }: StoredDevice): number {
  const terms = cycles.find(({ number }) => number === cycle)?.terms;
  return terms?.taxEnabled ? terms.defaultTaxRate : 0;
}

/** For the first cycle's beginning and the current cycle's end, the repair's own columns count. */
function cyclesOf(
  repair: StoredCase,
  stored: StoredWork['cycles'],
  devices: readonly StoredDevice[],
  usual: VisitTerms,
): DocumentedCycle[] {
  const { receivedAt: openedAt, receivedByName: openedByName, currentCycle, closedAt } = repair;
  const first = { closedAt: null, billedTotal: 0, bill: null, ...stored.find(({ number }) => number === 1) };
  const later = stored.filter(({ number }) => number > 1 && number <= currentCycle);
  const cycles = [{ ...first, number: 1, openedAt, openedByName }, ...later].map((cycle) =>
    cycle.number === currentCycle ? { ...cycle, closedAt } : cycle,
  );
  const visits = visitsIn({ repair, cycles, devices }, usual);
  return cycles.map((cycle) => {
    const { terms, besides, extras } = visits.find(({ number }) => number === cycle.number)!;
    const invoicedTo = readVisitBill(cycle.bill)?.invoicedTo;
    return { ...cycle, terms, besides, extras, ...(invoicedTo && { invoicedTo }) };
  });
}

/** The fees and the discount of the present visit once its prices are accepted: until then, no fees are due. */
function besidesOffer(
  repair: StoredCase,
  cycles: StoredWork['cycles'],
  stored: readonly StoredDevice[],
  usual: VisitTerms,
): Besides {
  const devices = stored.map((device) =>
    isGivenUp(device.decision) ? device : { ...device, decision: 'accepted' as const },
  );
  return visitsIn({ repair, cycles, devices }, usual).at(-1)!.besides;
}
