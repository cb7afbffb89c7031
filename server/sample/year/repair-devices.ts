/*
 * Turns a planned device into rows that show only what has happened by now. The moves of the visit
 * tell how far the work is, and each missing time leaves its fields out or empty. From these come
 * the device itself, a version of its price after the inspection, and the part once the customer
 * has agreed, which leaves the stock when the repair is completed.
 */
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { quoteVersions } from '#core/db/tables/quote-versions.ts';
import { addDays, dayOf } from '#core/time/day.ts';
import { categories, usualWarrantyDays } from './catalogue.ts';
import { type Cycle, type Device, type Repair, timeOf, type Workshop } from './workshop.ts';

/** One device of a visit, with its price and part, as far as the work has come. */
export function addDevice(
  { book, prices, stock }: Workshop,
  { id: caseId, reference, branchId, technicianId }: Repair,
  cycle: Cycle & { caseCycleId: string },
  { owned: { model, color, serialImei }, problem, price, decision }: Device,
  itemIndex: number,
): void {
  const { random } = book;
  const { number, openedAt, caseCycleId } = cycle;
  const isBack = number > 1;
  const inspectedAt = timeOf(cycle, 'inspected');
  const decidedAt = timeOf(cycle, 'quote_accepted') ?? timeOf(cycle, 'quote_refused');
  const completedAt = timeOf(cycle, 'completed');
  const deliveredAt = timeOf(cycle, 'delivered');
  // A device leaves either repaired or unrepaired. While it is still in the shop this is null.
  const returnedAt = deliveredAt ?? timeOf(cycle, 'returned_unrepaired') ?? null;
  const category = categories[model.category];
  // The decision is planned in advance but shows only once it has been made. A device planned as
  // accepted and so far only inspected is still pending, while one that cannot be repaired is
  // settled by the inspection alone.
  const answer = decidedAt || (decision === 'not_repairable' && inspectedAt) ? decision : 'pending';
  // A warranty return costs the customer nothing, though the labour price is still recorded.
  const own = isBack ? 0 : price;
  // The device refers to its agreed price version and the version refers to the device, so this id
  // is made before either row is added.
  const versionId = book.idAt(inspectedAt ?? openedAt);
  // The label tells visits apart: the first device of a second visit ends in -R1-1. A diagnosis
  // fee is due only if the answer is neither pending nor accepted.
  const caseItemId = book.add(caseItems, openedAt, {
    caseId,
    caseCycleId,
    branchId,
    itemIndex,
    cycle: number,
    labelCode: `${reference}${isBack ? `-R${number - 1}` : ''}-${itemIndex}`,
    deviceCategoryId: prices.categoryIds[model.category],
    brand: model.brand,
    model: model.model,
    color,
    serialImei,
    accessories: JSON.stringify(random.chance(0.2) ? ['charger'] : []),
    condition: JSON.stringify(problem.part === 'screen' ? ['cracked_screen'] : ['scratches']),
    reportedProblem: problem.label.fr,
    reportedProblemIds: JSON.stringify([prices.problemIds.get(problem)]),
    ...(inspectedAt && {
      diagnosis: problem.diagnosis,
      proposedRepair: decision === 'not_repairable' ? null : problem.repair,
      notRepairableReason: decision === 'not_repairable' ? 'Carte mère hors service' : null,
      laborPrice: problem.labor * 100,
      proposedPrice: decision === 'not_repairable' ? null : own,
    }),
    decision: answer,
    decisionAt: decidedAt ?? null,
    agreedPrice: answer === 'accepted' ? own : null,
    agreedQuoteVersionId: answer === 'accepted' ? versionId : null,
    diagnosisFee: answer === 'pending' || answer === 'accepted' ? 0 : category.diagnosisFee * 100,
    ...(isBack && { isWarrantyReturn: true, laborFree: true }),
    returnedAt,
    returnedBy: returnedAt === null ? null : book.shop.staff.cashier,
    ...(deliveredAt && {
      warrantyDays: usualWarrantyDays,
      warrantyUntil: addDays(dayOf(deliveredAt), usualWarrantyDays),
    }),
  });
  // A device that cannot be repaired has no price to propose and gets no version.
  if (inspectedAt && decision !== 'not_repairable') {
    book.add(quoteVersions, inspectedAt, {
      id: versionId,
      caseId,
      caseItemId,
      branchId,
      cycle: number,
      version: 1,
      amount: own,
      laborPrice: problem.labor * 100,
      status: answer === 'pending' ? 'proposed' : decision,
      ...(decidedAt && { decidedAt, decidedVia: 'call' }),
    });
  }
  // A part is planned only after a yes, so open and refused quotes leave the stock alone.
  if (problem.part && answer === 'accepted') {
    const part = stock.partFor(model, problem.part);
    const { id: partId, name, sku, buyPrice, sellPrice } = part;
    // An accepted answer comes only with a time of decision, so that time is set here. The line
    // keeps the full price even under warranty, where a flag marks it as free.
    const casePartId = book.add(caseParts, decidedAt!, {
      caseId,
      caseItemId,
      branchId,
      partId,
      name,
      sku,
      buyPrice,
      sellPrice,
      cycle: number,
      lineTotal: sellPrice,
      warrantyFree: isBack,
      state: completedAt ? 'used' : 'planned',
      usedAt: completedAt ?? null,
      createdBy: technicianId,
    });
    // Until completion the part is only planned and stays in stock.
    if (completedAt) stock.take(part, { type: 'case_use', at: completedAt, branchId, caseId, casePartId });
  }
}
