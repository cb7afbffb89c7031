import type { JsonObject } from '#core/data/json.ts';
import { objectsOf } from '#core/data/json-values.ts';
import { sql } from '#core/db/sql.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { dayOf } from '#core/time/day.ts';
import { printCountsAfterInvoicing } from '#documents/cases/second-copies.ts';
import { warrantyGiven } from '#features/cases/data/index.ts';
import { book } from '../../exports/bookings.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import { nextInvoiceNumber } from '../document-numbers.ts';
import { readZone } from '../shop-zone.ts';
import { caseTotals } from './case-totals.ts';

/** Ends a visit when the customer collects their devices: sets the diagnosis fees, the warranties and the invoice. */
export async function handOver(
  shop: ShopWriter,
  caseId: string,
  at: number,
  handover: JsonObject,
): Promise<void> {
  const repair = (await shop.read(cases, caseId))!;
  const devices = await shop.find(caseItems, sql`case_id = ${caseId} AND cycle = ${repair.currentCycle}`);
  const fees = objectsOf(handover.diagnosis_fees);
  for (const { item_id: id, amount } of fees) {
    const device = devices.find((device) => device.id === id);
    if (device && typeof amount === 'number') {
      await shop.updateIfChanged(caseItems, device, { diagnosisFee: Math.max(0, Math.trunc(amount)) });
    }
  }

  const today = dayOf(at, await readZone(shop));
  const warranties: string[] = [];
  for (const device of devices) {
    const warranty = await warrantyGiven(shop.tx, device, today);
    if (!warranty) continue;
    warranties.push(warranty.warrantyUntil);
    await shop.update(caseItems, device.id, warranty);
  }

  await caseTotals.bringUpToDate(shop, [caseId]);
  const { billedTotal, invoiceNumber, printCounts } = (await shop.read(cases, caseId))!;
  const billed = sql`case_id = ${caseId} AND cycle = ${repair.currentCycle} AND billable_amount > 0`;
  const isBilled = (await shop.find(caseItems, billed)).length > 0;
  if (repair.currentCycleId) await book(shop, repair.currentCycleId);
  const signature = handover.pickup_signature_id;
  await shop.update(cases, caseId, {
    warrantyUntil: warranties.sort().at(-1) ?? repair.warrantyUntil,
    invoiceNumber: invoiceNumber ?? (billedTotal > 0 ? await nextInvoiceNumber(shop) : null),
    ...(isBilled && { printCounts: printCountsAfterInvoicing(printCounts) }),
    ...(typeof signature === 'string' && { pickupSignatureId: signature }),
  });
}
