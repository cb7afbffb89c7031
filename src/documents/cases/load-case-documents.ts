import { groupBy, sumOf } from '#core/data/group-by.ts';
import { readObject, readTexts } from '#core/data/json.ts';
import { nullable, string } from '#core/db/column.ts';
import { liveRowsOf, notDeleted } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { namesOf, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { customers } from '#core/db/tables/customers.ts';
import { deviceCategories } from '#core/db/tables/device-categories.ts';
import { quoteVersions } from '#core/db/tables/quote-versions.ts';
import { users } from '#core/db/tables/users.ts';
import { sumsOf } from '#core/money/booked-money.ts';
import { feeAmounts, isDue } from '#core/money/case-fees.ts';
import { currencyOf } from '#core/money/currency.ts';
import { readCaseMoney } from '#core/money/read-case-money.ts';
import type { Container } from '#core/providers/index.ts';
import { priceSettingsOf } from '#core/shop/price-settings.ts';
import { queryOfCase } from '#core/shop/shop-query.ts';
import { readTenantSettings } from '#core/shop/tenant-settings.ts';
import { trackingLink, trackingOriginProvider, trackingSetting } from '#core/shop/tracking-link.ts';
import type { OfShop } from '#core/shop/viewer.ts';
import { clockProvider } from '#core/time/clock.ts';
import { shopZoneProvider } from '#core/time/zone.ts';
import { deviceLabel } from '../device-words.ts';
import { documentShopProvider } from '../document-shop.ts';
import { availableCaseDocumentKinds } from './available-documents.ts';
import type {
  CaseDocumentsData,
  DocumentedCycle,
  DocumentedDevice,
  DocumentedPayment,
} from './case-documents-data.ts';

/** The data of a repair as it is stored, before the shop's data is added. */
export interface CaseRows extends Omit<CaseDocumentsData, 'shop' | 'zone' | 'now' | 'trackingLink'> {
  /** Undefined if the customer cannot follow the repair online. */
  readonly trackingToken: string | undefined;
}

const caseRowsProvider = queryOfCase('caseDocumentRows', undefined, readCaseRows);

/** The documents that can be printed now, for menus. Screens watch this, so it reads only what it needs. */
export const caseDocumentKindsProvider = queryOfCase(
  'caseDocumentKinds',
  [],
  async (read, { tenantId }, caseId) => {
    const repair = await readCase(read, tenantId, caseId);
    if (!repair) return [];
    const [devices, payments] = await Promise.all([readDevices(read, caseId), readPayments(read, repair)]);
    const priced = devices.map((device) => ({ ...device, offer: usualOffer(device, device.laborPrice) }));
    return availableCaseDocumentKinds({ ...repair, devices: priced, payments });
  },
);

/** The current data of a repair for `buildDocument`. Undefined if it does not exist. */
export async function loadCaseDocumentsForPrint(
  container: Container,
  caseId: string,
): Promise<CaseDocumentsData | undefined> {
  const provider = caseRowsProvider(caseId);
  // A watched query may not have noticed the latest change yet.
  container.refresh(provider);
  const [rows, shop] = await Promise.all([container.load(provider), container.load(documentShopProvider)]);
  if (!rows) return undefined;
  const { trackingToken, ...data } = rows;
  return {
    ...data,
    shop,
    zone: container.read(shopZoneProvider),
    now: container.read(clockProvider)(),
    trackingLink: trackingToken && trackingLink(container.read(trackingOriginProvider), trackingToken),
  };
}

const caseShape = {
  ...pick(cases, 'id', 'tenantId', 'reference', 'status', 'currentCycle', 'priority', 'currency'),
  ...pick(cases, 'receivedAt', 'promisedAt', 'closedAt', 'intakeNotes', 'createdOffline'),
  ...pick(
    cases,
    'estimatedPrice',
    'extraFees',
    'extraFeeLines',
    'storageFee',
    'discountAmount',
    'discountPercentBp',
  ),
  ...pick(cases, 'billedTotal', 'paidTotal', 'balance', 'invoiceNumber'),
  ...pick(cases, 'taxEnabled', 'pricesIncludeTax', 'trackingToken', 'trackingEnabled', 'printCounts'),
};

/** Reads the data on a device, and on the server for its files. */
export async function readCaseRows(
  read: Reader,
  { tenantId }: OfShop,
  caseId: string,
): Promise<CaseRows | undefined> {
  const repair = await readCase(read, tenantId, caseId);
  if (!repair) return undefined;
  const [devices, payments, settings, work] = await Promise.all([
    readDevices(read, caseId),
    readPayments(read, repair),
    readTenantSettings(read, tenantId),
    readWork(read, caseId),
  ]);
  const { trackingToken, trackingEnabled, ...facts } = repair;
  const currency = currencyOf(repair.currency);
  const prices = priceSettingsOf(settings, currency);
  const taxEnabled = repair.taxEnabled ?? prices.taxEnabled;
  const isFollowed = trackingSetting.of(settings) && trackingEnabled && trackingToken !== '';
  return {
    ...facts,
    currency,
    taxEnabled,
    pricesIncludeTax: repair.pricesIncludeTax ?? prices.pricesIncludeTax,
    roundTotalTo: prices.roundTotalTo,
    fees: devices.some((device) => device.decision === 'accepted' && isDue(repair, device))
      ? feeAmounts(repair)
      : [],
    cycles: cyclesOf(repair, work.cycles),
    quoteVersion: 1 + timesRepriced(work.offers.filter(({ cycle }) => cycle === repair.currentCycle)),
    trackingToken: isFollowed ? trackingToken : undefined,
    devices: devices.map((device) => ({
      ...describe(device, work, taxEnabled ? prices.defaultTaxRate : 0),
      ...seenAtIntake(device, devices),
    })),
    payments,
  };
}

type StoredDevice = Awaited<ReturnType<typeof readDevices>>[number];
type Work = Awaited<ReturnType<typeof readWork>>;

/**
 * The accessories and condition of a device at the intake. When a repair is reopened, these are copied from the last
 * visit. They are only printed once somebody has changed or tested them, so that the customer signs nothing outdated.
 */
function seenAtIntake(
  { accessories, condition, conditionNote, checksIntake, reopenedFromItemId }: StoredDevice,
  devices: readonly StoredDevice[],
) {
  const wasTried = Object.keys(readObject(checksIntake)).length > 0;
  const former = wasTried ? undefined : devices.find(({ id }) => id === reopenedFromItemId);
  const isAsBefore = condition === former?.condition && conditionNote === former?.conditionNote;
  return {
    accessories: accessories === former?.accessories ? [] : readTexts(accessories),
    condition: isAsBefore ? [] : readTexts(condition),
    conditionNote: isAsBefore ? null : conditionNote,
  };
}

function describe(
  device: StoredDevice,
  work: Work,
  usualTaxRate: number,
): Omit<DocumentedDevice, 'accessories' | 'condition'> {
  const isFree =
    device.laborFree || work.cycles.some(({ number, laborFree }) => laborFree && number === device.cycle);
  const laborPrice = isFree ? 0 : device.laborPrice;
  const offer = work.offers.find(({ caseItemId }) => caseItemId === device.id);
  const parts = work.parts.filter(({ caseItemId }) => caseItemId === device.id);
  return {
    ...device,
    laborPrice,
    label: deviceLabel(device, device.category),
    checksIntake: readObject(device.checksIntake),
    checksHandover: readObject(device.checksHandover),
    taxRateBp: device.taxRateBp ?? usualTaxRate,
    parts: parts.map(({ state, ...part }) => ({
      ...part,
      isUsed: state === 'used',
      amount: part.warrantyFree ? 0 : part.qty * part.sellPrice,
    })),
    offer: offer
      ? { amount: offer.amount, laborPrice: isFree ? 0 : (offer.laborPrice ?? laborPrice) }
      : usualOffer(device, laborPrice),
  };
}

/** The price of a device without a stored offer. Undefined if there is none. */
function usualOffer(
  { agreedPrice, proposedPrice, actualPrice }: StoredDevice,
  laborPrice: number,
): DocumentedDevice['offer'] {
  const amount = agreedPrice ?? proposedPrice ?? (actualPrice > 0 ? actualPrice : undefined);
  return amount === undefined ? undefined : { amount, laborPrice };
}

/** How often a price was replaced by another. */
function timesRepriced(offers: Work['offers']): number {
  const latest = [...groupBy(offers, ({ caseItemId }) => caseItemId).values()].map(([newest]) => newest!);
  return sumOf(latest, ({ version }) => version - 1);
}

type StoredCase = NonNullable<Awaited<ReturnType<typeof readCase>>>;

/** For the first cycle's beginning and the current cycle's end, the repair's own columns count. */
function cyclesOf(repair: StoredCase, stored: Work['cycles']): DocumentedCycle[] {
  const { receivedAt: openedAt, receivedByName: openedByName, currentCycle, closedAt } = repair;
  const first = { closedAt: null, billedTotal: 0, ...stored.find(({ number }) => number === 1) };
  const later = stored.filter(({ number }) => number > 1 && number <= currentCycle);
  return [{ ...first, number: 1, openedAt, openedByName }, ...later].map((cycle) =>
    cycle.number === currentCycle ? { ...cycle, closedAt } : cycle,
  );
}

/** Returns nothing for a sample repair, which has no real customer to print for. */
function readCase(read: Reader, tenantId: string, caseId: string) {
  return read.first(
    sql`SELECT ${namesOf(caseShape, 'c')}, COALESCE(cu.name, '') AS customer_name,
          COALESCE(cu.primary_phone, (SELECT phone FROM ${customerPhones} p
            WHERE p.customer_id = c.customer_id AND ${notDeleted('p')} ORDER BY is_primary DESC LIMIT 1), '')
            AS customer_phone,
          (SELECT name FROM ${users} WHERE id = c.received_by) AS received_by_name,
          (SELECT name FROM ${users} WHERE id = c.technician_id) AS technician_name
        FROM ${cases} c LEFT JOIN ${customers} cu ON cu.id = c.customer_id
        WHERE c.id = ${caseId} AND NOT c.is_demo AND ${liveRowsOf(tenantId, 'c')}`,
    {
      ...caseShape,
      customerName: string(),
      customerPhone: string(),
      receivedByName: nullable(string()),
      technicianName: nullable(string()),
    },
  );
}

const deviceShape = {
  ...pick(caseItems, 'id', 'cycle', 'itemIndex', 'decision', 'brand', 'model', 'color', 'serialImei'),
  ...pick(caseItems, 'accessories', 'condition', 'conditionNote', 'checksIntake', 'checksHandover'),
  ...pick(caseItems, 'reportedProblem', 'diagnosis', 'proposedRepair', 'warrantyDays', 'warrantyUntil'),
  ...pick(caseItems, 'laborPrice', 'laborFree', 'extraFees', 'agreedPrice', 'proposedPrice', 'actualPrice'),
  ...pick(caseItems, 'discountAmount', 'reopenedFromItemId'),
  ...pick(caseItems, 'billableAmount', 'taxRateBp', 'taxAmount'),
};

function readDevices(read: Reader, caseId: string) {
  return read.all(
    sql`SELECT ${namesOf(deviceShape, 'i')}, (SELECT name FROM ${deviceCategories} WHERE id = i.device_category_id) AS category
        FROM ${caseItems} i WHERE i.case_id = ${caseId} AND ${notDeleted('i')} ORDER BY i.cycle, i.item_index`,
    { ...deviceShape, category: nullable(string()) },
  );
}

/** The payments and refunds. Those of other branches are only known as a total, which becomes one entry. */
async function readPayments(
  read: Reader,
  { tenantId, id, paidTotal, receivedAt }: StoredCase,
): Promise<DocumentedPayment[]> {
  const known = await readCaseMoney(read, tenantId, id);
  const { paid, givenUp } = sumsOf(known);
  const elsewhere = { ...someMoney, receivedAt, amount: paidTotal - paid - givenUp };
  return elsewhere.amount === 0 ? known : [elsewhere, ...known];
}

const someMoney = {
  id: '',
  number: '',
  type: 'partial',
  method: null,
  credited: 0,
  stampDutyAmount: 0,
  isReversed: false,
  reversedPaymentId: null,
  receivedByName: null,
} as const;

/** The cycles of a repair, its parts and the prices that were offered, newest first. */
async function readWork(read: Reader, caseId: string) {
  const ofCase = sql`case_id = ${caseId} AND ${notDeleted()}`;
  const cycleShape = pick(caseCycles, 'number', 'openedAt', 'closedAt', 'billedTotal', 'laborFree');
  const [parts, offers, cycles] = await Promise.all([
    read.all(
      sql`SELECT case_item_id, name, qty, sell_price, warranty_free, state FROM ${caseParts}
          WHERE ${ofCase} AND state <> 'returned' ORDER BY created_at, id`,
      pick(caseParts, 'caseItemId', 'name', 'qty', 'sellPrice', 'warrantyFree', 'state'),
    ),
    read.all(
      sql`SELECT * FROM ${quoteVersions} WHERE ${ofCase} ORDER BY version DESC`,
      pick(quoteVersions, 'caseItemId', 'cycle', 'version', 'amount', 'laborPrice'),
    ),
    read.all(
      sql`SELECT ${namesOf(cycleShape, 'k')}, (SELECT name FROM ${users} WHERE id = k.opened_by) AS opened_by_name
          FROM ${caseCycles} k WHERE ${ofCase} ORDER BY number`,
      { ...cycleShape, openedByName: nullable(string()) },
    ),
  ]);
  return { parts, offers, cycles };
}
