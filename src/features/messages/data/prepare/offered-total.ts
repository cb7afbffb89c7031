/*
 * Works out what a customer would owe for the present visit by accepting its prices.
 * readOfferedTotal loads the repair with the cycles and devices of all its visits, and
 * offeredTotal sets a price and a decision on each device before visitsIn and billOf make the
 * bill. A repair that is not found gives 0.
 */
import { isGivenUp } from '#core/codes/cases.ts';
import { notDeleted } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { currencyOf } from '#core/money/currency.ts';
import { devicePrice } from '#core/money/device-price.ts';
import { billOf } from '#core/money/visit-bill.ts';
import { visitsIn } from '#core/money/visits.ts';
import { type PriceSettings, priceSettingsOf } from '#core/shop/price-settings.ts';
import type { TenantSettings } from '#core/shop/tenant-settings.ts';

interface Offer {
  readonly repair: Row<typeof cases>;
  readonly cycles: readonly Row<typeof caseCycles>[];
  readonly devices: readonly Row<typeof caseItems>[];
}

/**
 * What the customer will be billed for the present visit if they accept its prices: with fees and tax, less the discount. If
 * every device was given up, it is the price of all, for a customer who reconsiders.
 */
export function offeredTotal({ repair, cycles, devices: stored }: Offer, usual: PriceSettings): number {
  const present = stored.filter(({ cycle }) => cycle === repair.currentCycle);
  // This also holds for a visit without devices, as every is true for an empty list.
  const isHopeless = present.every(({ decision }) => isGivenUp(decision));
  const devices = stored.map((device) => {
    // A given-up device keeps its decision and costs its diagnosis fee. If the whole visit was
    // given up, each device is priced as if accepted instead.
    const staysGivenUp = isGivenUp(device.decision) && !isHopeless;
    const price = staysGivenUp ? device.diagnosisFee : (devicePrice(device) ?? 0);
    return { ...device, price, decision: staysGivenUp ? device.decision : ('accepted' as const) };
  });
  // The last visit is taken as the present one. The assertion relies on visitsIn returning at
  // least one.
  const { terms, besides, devices: offered } = visitsIn({ repair, cycles, devices }, usual).at(-1)!;
  const usualRate = terms.taxEnabled ? terms.defaultTaxRate : 0;
  // A device's own tax rate wins even if it is 0, because only a missing one is replaced by the
  // usual rate.
  const priced = offered.map(({ price, taxRateBp }) => ({
    amount: price,
    taxRateBp: taxRateBp ?? usualRate,
  }));
  return billOf(priced, besides, terms).total;
}

export async function readOfferedTotal(
  read: Reader,
  caseId: string,
  settings: TenantSettings,
): Promise<number> {
  const ofCase = sql`case_id = ${caseId} AND ${notDeleted()}`;
  const [repair, cycles, devices] = await Promise.all([
    read.first(sql`SELECT * FROM ${cases} WHERE id = ${caseId}`, cases),
    read.all(sql`SELECT * FROM ${caseCycles} WHERE ${ofCase}`, caseCycles),
    read.all(sql`SELECT * FROM ${caseItems} WHERE ${ofCase}`, caseItems),
  ]);
  return repair
    ? offeredTotal({ repair, cycles, devices }, priceSettingsOf(settings, currencyOf(repair.currency)))
    : 0;
}
