/*
 * Reads a device together with its offered prices and adds new ones. The other functions work on
 * what readPricedDevice returned and rely on its order, newest version first. Prices of earlier
 * visits stay out, so the numbers start at 1 in each visit.
 */
import { liveRowsOf } from '#core/db/conditions.ts';
import { RowMissing } from '#core/db/row-missing.ts';
import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { quoteVersions } from '#core/db/tables/quote-versions.ts';
import { standingOffer } from '#core/money/device-price.ts';
import type { NewValues, SyncTransaction } from '#core/sync/sync-writer.ts';
import type { StoredCase } from '../change-case.ts';

type Device = Row<typeof caseItems>;
type PriceVersion = Row<typeof quoteVersions>;

interface PricedDevice {
  readonly device: Device;
  readonly versions: readonly PriceVersion[];
}

/** A device of the current cycle with the prices offered for it in this cycle, newest first. */
export async function readPricedDevice(
  tx: SyncTransaction,
  { id: caseId, currentCycle: cycle }: StoredCase,
  itemId: string,
): Promise<PricedDevice> {
  const live = liveRowsOf(tx.actor.tenantId);
  const device = await tx.first(
    sql`SELECT * FROM ${caseItems}
        WHERE id = ${itemId} AND case_id = ${caseId} AND cycle = ${cycle} AND ${live}`,
    caseItems,
  );
  // An id from another repair or an earlier visit ends here too, not only one that does not exist.
  if (!device) throw new RowMissing(caseItems, itemId);
  const versions = await tx.all(
    sql`SELECT * FROM ${quoteVersions}
        WHERE case_item_id = ${itemId} AND cycle = ${cycle} AND ${live}
        ORDER BY version DESC, created_at DESC`,
    quoteVersions,
  );
  return { device, versions };
}

/** The offer that the customer has yet to answer. */
export function openOffer({ device, versions }: PricedDevice): PriceVersion | undefined {
  // Versions already answered are removed first, so an old price cannot pass for an open offer.
  return standingOffer(
    device,
    versions.filter(({ status }) => status === 'proposed'),
  );
}

type Offer = Omit<NewValues<typeof quoteVersions>, 'caseId' | 'caseItemId' | 'cycle' | 'version'>;

/** Adds a price as the next version of the device's offer. */
export async function addPriceVersion(
  tx: SyncTransaction,
  { device, versions }: PricedDevice,
  offer: Offer,
): Promise<void> {
  const { id: caseItemId, caseId, cycle } = device;
  // The first version is the highest: after 2 comes 3, and an empty list gives 1. Read the device
  // again before adding another price, or both get the same number.
  const version = (versions[0]?.version ?? 0) + 1;
  await tx.create(quoteVersions, { ...offer, caseId, caseItemId, cycle, version });
}
