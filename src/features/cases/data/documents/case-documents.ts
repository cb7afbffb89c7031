/*
 * Gathers what the printed documents of a repair need, and tells menus which documents it has now.
 * Both ways go through `readCaseRows`, so a menu and a print judge a repair by the same facts.
 * That function runs all queries at once, settles tax, fees, tracking and payments, and lets
 * `describe` join each device to its parts and offers. Printing then adds the shop, the time zone,
 * the present time and the tracking link.
 */
import { readTexts } from '#core/data/json.ts';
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
import { currencyOf } from '#core/money/currency.ts';
import type { Container } from '#core/providers/index.ts';
import { queryOfCase } from '#core/shop/case-viewer.ts';
import { priceSettingsOf } from '#core/shop/price-settings.ts';
import { readTenantSettings } from '#core/shop/tenant-settings.ts';
import { trackingLink, trackingOriginProvider, trackingSetting } from '#core/shop/tracking-link.ts';
import { clockProvider } from '#core/time/clock.ts';
import { shopZoneProvider } from '#core/time/zone.ts';
import { availableCaseDocumentKinds } from '#documents/cases/available-documents.ts';
import type { CaseDocumentsData, DocumentedDevice } from '#documents/cases/case-documents-data.ts';
import { deviceLabel } from '#documents/device-words.ts';
import { documentShopProvider } from '#documents/document-shop.ts';
import { listCasePayments } from '#features/payments/index.ts';
import { feesOf, isDue } from '../bill/case-bill.ts';
import { readFunctionalChecks } from '../device/functional-checks.ts';

/** What the rows of a repair say for its documents. */
interface CaseRows extends Omit<CaseDocumentsData, 'shop' | 'zone' | 'now' | 'trackingLink'> {
  /** Absent where customers cannot follow the repair. */
  readonly trackingToken: string | undefined;
}

const caseRowsProvider = queryOfCase('caseDocumentRows', undefined, readCaseRows);

/** The documents that a repair has now, for menus. */
export const caseDocumentKindsProvider = queryOfCase(
  'caseDocumentKinds',
  [],
  async (read, tenantId, caseId) => {
    const rows = await readCaseRows(read, tenantId, caseId);
    return rows ? availableCaseDocumentKinds(rows) : [];
  },
);

/** A repair as it is at this moment, for `buildDocument`; nothing when there is no such repair. */
export async function loadCaseDocumentsForPrint(
  container: Container,
  caseId: string,
): Promise<CaseDocumentsData | undefined> {
  const provider = caseRowsProvider(caseId);
  // One that is watched may lag behind what was saved a moment ago.
  container.refresh(provider);
  const [rows, shop] = await Promise.all([container.load(provider), container.load(documentShopProvider)]);
  if (!rows) return undefined;
  // The token is taken out here so that documents receive the finished link instead. Without a
  // token the link is undefined too.
  const { trackingToken, ...data } = rows;
  return {
    ...data,
    shop,
    zone: container.read(shopZoneProvider),
    now: container.read(clockProvider)(),
    trackingLink: trackingToken && trackingLink(container.read(trackingOriginProvider), trackingToken),
  };
}

/**
 * Used twice by `readCase`: for the column names in the SELECT and for the shape in which the row
 * is read. A column added here is therefore both fetched and parsed, and reaches the documents
 * unless `readCaseRows` takes it out.
 */
const caseShape = {
  ...pick(cases, 'reference', 'status', 'currentCycle', 'priority', 'currency', 'isDemo'),
  ...pick(cases, 'receivedAt', 'promisedAt', 'closedAt', 'intakeNotes', 'createdOffline'),
  ...pick(cases, 'estimatedPrice', 'extraFees', 'storageFee', 'discountAmount', 'discountPercentBp'),
  ...pick(cases, 'roundingAdjustment', 'billedTotal', 'paidTotal', 'balance', 'invoiceNumber'),
  ...pick(cases, 'taxEnabled', 'pricesIncludeTax', 'trackingToken', 'trackingEnabled', 'printCounts'),
};

async function readCaseRows(read: Reader, tenantId: string, caseId: string): Promise<CaseRows | undefined> {
  const [repair, devices, payments, settings, work] = await Promise.all([
    readCase(read, tenantId, caseId),
    readDevices(read, caseId),
    listCasePayments(read, tenantId, caseId),
    readTenantSettings(read, tenantId),
    readWork(read, caseId),
  ]);
  // The devices and the work are looked up by the id of the repair alone, so a repair that
  // `readCase` does not find has to end the whole reading here.
  if (!repair) return undefined;
  const { trackingToken, trackingEnabled, ...facts } = repair;
  const currency = currencyOf(repair.currency);
  const prices = priceSettingsOf(settings, currency);
  // A choice stored with the repair wins even if it is false; the shop's setting counts only where
  // none is stored. If tax is off, devices without a rate of their own get 0 instead of the shop's
  // usual rate.
  const taxEnabled = repair.taxEnabled ?? prices.taxEnabled;
  const isFollowed = trackingSetting.of(settings) && trackingEnabled && trackingToken !== '';
  // The quote version is that of the first offer, the highest because `readWork` sorts them
  // downwards, or 1 if nothing was offered. A reversed payment and the entry that reverses it are
  // both left out, so neither shows up without the other.
  return {
    ...facts,
    currency,
    taxEnabled,
    pricesIncludeTax: repair.pricesIncludeTax ?? prices.pricesIncludeTax,
    fees: feesOf(
      repair,
      devices.map((device) => ({ isRepaired: device.decision === 'accepted' && isDue(repair, device) })),
    ),
    quoteVersion: work.offers[0]?.version ?? 1,
    trackingToken: isFollowed ? trackingToken : undefined,
    devices: devices.map((device) => describe(device, work, taxEnabled ? prices.defaultTaxRate : 0)),
    payments: payments
      .filter(({ isReversed, type }) => !isReversed && type !== 'reversal')
      // The duty on a payment for several repairs belongs to none of them.
      .map((payment) => (payment.caseId === null ? { ...payment, stampDutyAmount: 0 } : payment))
      .toReversed(),
  };
}

type StoredDevice = Awaited<ReturnType<typeof readDevices>>[number];
type Work = Awaited<ReturnType<typeof readWork>>;

function describe(device: StoredDevice, work: Work, usualTaxRate: number): DocumentedDevice {
  // Labour is free if the device says so or if the cycle it belongs to is free. A free cycle 2
  // leaves the labour price of a device from cycle 1 as it is.
  const isFree = device.laborFree || work.freeCycles.some(({ number }) => number === device.cycle);
  const laborPrice = isFree ? 0 : device.laborPrice;
  // Offers come with the highest version first, so the first match is the latest one for this
  // device: of versions 1, 2 and 3 it finds 3. Another order in `readWork` would bring back an old
  // price.
  const offer = work.offers.find(({ caseItemId }) => caseItemId === device.id);
  const parts = work.parts.filter(({ caseItemId }) => caseItemId === device.id);
  // The stored columns are spread first, so that the parsed lists, the checks and the labour price
  // below replace them. Two parts at 1500 amount to 3000, or to 0 under warranty. The offered
  // amount is the first price that is not null, so a price of 0 is kept and ends the search.
  return {
    ...device,
    laborPrice,
    label: deviceLabel(device, device.category),
    accessories: readTexts(device.accessories),
    condition: readTexts(device.condition),
    checksIntake: readFunctionalChecks(device.checksIntake),
    checksHandover: readFunctionalChecks(device.checksHandover),
    taxRateBp: device.taxRateBp ?? usualTaxRate,
    parts: parts.map((part) => ({ ...part, amount: part.warrantyFree ? 0 : part.qty * part.sellPrice })),
    offer: {
      amount: offer?.amount ?? device.agreedPrice ?? device.proposedPrice ?? device.actualPrice,
      laborPrice: offer?.laborPrice ?? laborPrice,
    },
  };
}

/**
 * The left join keeps a repair whose customer row is missing; name and phone are then empty texts,
 * unless a number is found in the list of phones. That list is asked only if the customer's
 * primary phone is null, and its primary entry comes first.
 */
function readCase(read: Reader, tenantId: string, caseId: string) {
  return read.first(
    sql`SELECT ${namesOf(caseShape, 'c')}, COALESCE(cu.name, '') AS customer_name,
          COALESCE(cu.primary_phone, (SELECT phone FROM ${customerPhones} p
            WHERE p.customer_id = c.customer_id AND ${notDeleted('p')} ORDER BY is_primary DESC LIMIT 1), '')
            AS customer_phone,
          (SELECT name FROM ${users} WHERE id = c.received_by) AS received_by_name,
          (SELECT name FROM ${users} WHERE id = c.technician_id) AS technician_name
        FROM ${cases} c LEFT JOIN ${customers} cu ON cu.id = c.customer_id
        WHERE c.id = ${caseId} AND ${liveRowsOf(tenantId, 'c')}`,
    {
      ...caseShape,
      customerName: string(),
      customerPhone: string(),
      receivedByName: nullable(string()),
      technicianName: nullable(string()),
    },
  );
}

/**
 * Reads the devices of all cycles, not just the current one, with those of earlier visits first.
 */
function readDevices(read: Reader, caseId: string) {
  return read.all(
    sql`SELECT i.*, (SELECT name FROM ${deviceCategories} WHERE id = i.device_category_id) AS category
        FROM ${caseItems} i WHERE i.case_id = ${caseId} AND ${notDeleted('i')} ORDER BY i.cycle, i.item_index`,
    { ...caseItems.columns, category: nullable(string()) },
  );
}

/** What the devices were priced with: their parts, and what was offered for them, the last first. */
async function readWork(read: Reader, caseId: string) {
  // This condition names its columns without an alias, which works because each of the three
  // queries reads a single table. Returned parts are left out below, so they add nothing to the
  // amounts.
  const ofCase = sql`case_id = ${caseId} AND ${notDeleted()}`;
  const [parts, offers, freeCycles] = await Promise.all([
    read.all(
      sql`SELECT * FROM ${caseParts} WHERE ${ofCase} AND state <> 'returned' ORDER BY created_at, id`,
      pick(caseParts, 'caseItemId', 'name', 'qty', 'sellPrice', 'warrantyFree'),
    ),
    read.all(
      sql`SELECT * FROM ${quoteVersions} WHERE ${ofCase} ORDER BY version DESC`,
      pick(quoteVersions, 'caseItemId', 'version', 'amount', 'laborPrice'),
    ),
    read.all(sql`SELECT * FROM ${caseCycles} WHERE ${ofCase} AND labor_free`, pick(caseCycles, 'number')),
  ]);
  return { parts, offers, freeCycles };
}
