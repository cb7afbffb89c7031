/*
 * Closes the present visit of a repair on behalf of `caseStep`, which has already written the new
 * status. It first refuses if devices were overlooked, then stores the diagnosis fees and
 * warranties, and has `caseTotals` calculate the figures again. Only then does it book the visit,
 * keep the invoiced details and give out an invoice number, since these steps come after the final
 * amounts.
 */
import type { JsonObject } from '#core/data/json.ts';
import { objectOf, objectsOf } from '#core/data/json-values.ts';
import { sql } from '#core/db/sql.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { type InvoicedDevice, readVisitBill } from '#core/money/visit-bill.ts';
import { dayOf } from '#core/time/day.ts';
import { readCaseRows } from '#documents/cases/read-case-rows.ts';
import { printCountsAfterInvoicing } from '#documents/cases/second-copies.ts';
import { warrantyGiven } from '#features/cases/data/index.ts';
import { book } from '../../exports/bookings.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import { Conflict } from '../../sync/conflict.ts';
import { nextInvoiceNumber } from '../document-numbers.ts';
import { readZone } from '../shop-zone.ts';
import { caseTotals } from './case-totals.ts';

/** Ends a visit when the customer collects their devices: sets the diagnosis fees, the warranties and the invoice. */
export async function handOver(
  shop: ShopWriter,
  caseId: string,
  at: number,
  meta: JsonObject,
): Promise<void> {
  // This copy is from before the totals are recalculated. It serves for the visit and the earlier
  // warranty, while the figures are read again below.
  const repair = (await shop.read(cases, caseId))!;
  const devices = await shop.find(caseItems, sql`case_id = ${caseId} AND cycle = ${repair.currentCycle}`);
  const handover = objectOf(meta.handover);
  // A colleague has added a device meanwhile. In a closed repair nobody would look for it, so somebody has to read of it first.
  // Older versions of the app, which name no visit, can't say that they have.
  const left = devices.filter(({ returnedAt }) => returnedAt === null);
  const isTold = meta.refused_for === 'items_not_returned' || meta.cycle_id === undefined;
  // Only a partial return is stopped: with one of three devices left this throws, but with all
  // three left, or none, the hand-over goes on.
  if (left.length > 0 && left.length < devices.length && !isTold) throw new Conflict('items_not_returned');
  const fees = objectsOf(handover.diagnosis_fees);
  for (const { item_id: id, amount } of fees) {
    // `devices` holds only those of the present visit, so a fee for any other device is ignored.
    const device = devices.find((device) => device.id === id);
    if (device && typeof amount === 'number') {
      // Fees are stored whole and never below zero: 1250.7 becomes 1250, and -300 becomes 0.
      await shop.updateIfChanged(caseItems, device, { diagnosisFee: Math.max(0, Math.trunc(amount)) });
    }
  }

  // The day comes from the `at` of the hand-over in the shop's time zone, not from the server's
  // clock, so a late arrival does not move the warranty.
  const today = dayOf(at, await readZone(shop));
  const warranties: string[] = [];
  for (const device of devices) {
    const warranty = await warrantyGiven(shop.tx, device, today);
    if (!warranty) continue;
    warranties.push(warranty.warrantyUntil);
    await shop.update(caseItems, device.id, warranty);
  }

  // This has to follow the diagnosis fees and precede the reads below, which take `billedTotal`
  // and `billable_amount` from the rows.
  await caseTotals.bringUpToDate(shop, [caseId]);
  const { billedTotal, invoiceNumber, printCounts } = (await shop.read(cases, caseId))!;
  // This asks about the present visit alone, whereas `billedTotal` covers the whole repair. After
  // a free second visit the print counts therefore stay as they are, though the repair has an
  // invoice number.
  const billed = sql`case_id = ${caseId} AND cycle = ${repair.currentCycle} AND billable_amount > 0`;
  const isBilled = (await shop.find(caseItems, billed)).length > 0;
  if (repair.currentCycleId) {
    await book(shop, repair.currentCycleId);
    await keepInvoice(shop, caseId, repair.currentCycleId);
  }
  const signature = handover.pickup_signature_id;
  // Warranty days are sorted as text, so the last is the latest as long as they are written year
  // first; without a new warranty the old one stays. A number given at an earlier visit is kept,
  // and a new one is fetched only if something was billed, so none is used up for nothing.
  await shop.update(cases, caseId, {
    warrantyUntil: warranties.sort().at(-1) ?? repair.warrantyUntil,
    invoiceNumber: invoiceNumber ?? (billedTotal > 0 ? await nextInvoiceNumber(shop) : null),
    ...(isBilled && { printCounts: printCountsAfterInvoicing(printCounts) }),
    ...(typeof signature === 'string' && { pickupSignatureId: signature }),
  });
}

/** Keeps what the invoice says of the devices, for corrections that were made before and arrive later. */
async function keepInvoice(shop: ShopWriter, caseId: string, cycleId: string): Promise<void> {
  const visit = await shop.read(caseCycles, cycleId);
  const bill = readVisitBill(visit?.bill);
  const printed = await readCaseRows(shop.tx, shop, caseId);
  if (!visit || !bill || !printed) return;
  // The printed data can include devices of other visits, which do not belong in this bill.
  const invoiced = printed.devices
    .filter(({ cycle }) => cycle === visit.number)
    .map((device): InvoicedDevice => {
      const { id, label, serialImei, reportedProblem, diagnosis, proposedRepair } = device;
      const { laborPrice, extraFees, discountAmount, warrantyDays } = device;
      const words = { label, serialImei, reportedProblem, diagnosis, proposedRepair };
      return { id, ...words, laborPrice, extraFees, discountAmount, warrantyDays };
    });
  // The rest of the bill is carried over, and only `invoiced` is replaced.
  await shop.update(caseCycles, cycleId, { bill: JSON.stringify({ ...bill, invoiced }) });
}
