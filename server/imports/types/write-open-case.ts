/*
 * Writes one repair of an imported list as a case with its first cycle, status history, items,
 * quote versions and deposit. The customer has to exist first, because the case points to it and
 * its stored name is compared with the one in the list. The ids and the reference of the case then
 * go into the rows that follow. Rows are created through `writer`, except those of the deposit,
 * which `bookPayment` makes and which are noted afterwards.
 */
import type { CaseStatus } from '#core/codes/cases.ts';
import { sumOf } from '#core/data/group-by.ts';
import { newId } from '#core/data/new-id.ts';
import { sql } from '#core/db/sql.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseStatusHistory } from '#core/db/tables/case-status-history.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { quoteVersions } from '#core/db/tables/quote-versions.ts';
import {
  type DeviceInput,
  deviceColumns,
  newTrackingToken,
  statusTimes,
} from '#features/cases/data/index.ts';
import { both } from '../../customers/merge-fields.ts';
import { leaveToFormerProgram } from '../../exports/bookings.ts';
import type { NumberSeries } from '../../rules/document-numbers.ts';
import { bookPayment } from '../../rules/money/book-payment.ts';
import type { ImportWriter } from '../journal/import-writer.ts';
import { sameName } from '../values/same-name.ts';
import { createPerson } from './customers.ts';

export interface OpenCase {
  readonly customer: {
    readonly id: string;
    readonly isNew: boolean;
    readonly name: string;
    readonly phone: string;
  };
  readonly legacyReference: string | null;
  readonly status: CaseStatus;
  /**
   * Also serves as the time of the cycle's opening, of the first history entry and of the deposit.
   */
  readonly receivedAt: number;
  readonly promisedAt: number | null;
  readonly technicianId: string | null;
  readonly intakeNotes: string | null;
  readonly devices: readonly (DeviceInput & { readonly price: number | null })[];
  /**
   * Zero means that there was no deposit, and no payment number is used up.
   */
  readonly deposit: number;
}

interface NewNumbers {
  readonly currency: string;
  readonly nextReference: NumberSeries;
  readonly nextPayment: NumberSeries;
}

/** Creates a repair with the progress that it had in the old list, under a new number. */
export async function writeOpenCase(
  writer: ImportWriter,
  repair: OpenCase,
  { currency, nextReference, nextPayment }: NewNumbers,
): Promise<void> {
  const { shop, importer } = writer;
  const { customer, devices, deposit, ...values } = repair;
  const { status, receivedAt, technicianId } = values;
  if (customer.isNew) await createPerson(writer, customer.id, { name: customer.name }, [customer.phone]);
  // Families share a number. The repair still has to say who brought the device.
  const { name: owner } = (await shop.read(customers, customer.id))!;
  const isOther = sameName(owner) !== sameName(customer.name);
  const { branchId, userId } = importer;
  const caseId = newId(shop.now);
  // Both ids are made before any row is written, since the case names its current cycle and the
  // cycle names its case.
  const caseCycleId = newId(shop.now);
  const reference = await nextReference(shop, importer);
  // Leaves out devices without a price but keeps a price of 0: `[1500, null, 0]` becomes `[1500,
  // 0]`. If nothing remains, the estimate is null and not 0.
  const prices = devices.flatMap(({ price }) => price ?? []);
  await writer.create(cases, {
    ...values,
    ...(isOther && { intakeNotes: both(customer.name, values.intakeNotes, '\n') }),
    ...(status !== 'pending' && statusTimes(status, shop.now, userId)),
    id: caseId,
    branchId,
    reference,
    currency,
    customerId: customer.id,
    // The list does not say when the status changed, so waiting times count from the import.
    statusChangedAt: status === 'pending' ? receivedAt : shop.now,
    receivedBy: userId,
    currentCycleId: caseCycleId,
    estimatedPrice: status === 'pending' && prices.length > 0 ? sumOf(prices) : null,
    trackingToken: newTrackingToken(),
  });
  const cycle = {
    id: caseCycleId,
    caseId,
    branchId,
    technicianId,
    number: 1,
    openedBy: userId,
    openedAt: receivedAt,
  };
  await writer.create(caseCycles, cycle, caseId);
  // A pending repair gets one entry. Any other gets a second one, straight from pending to its
  // present status at the time of the import, so steps in between are not recorded.
  const moves = [
    { fromStatus: null, toStatus: 'pending' as const, occurredAt: receivedAt },
    ...(status === 'pending'
      ? []
      : [{ fromStatus: 'pending' as const, toStatus: status, occurredAt: shop.now }]),
  ];
  for (const move of moves) {
    await writer.create(caseStatusHistory, { ...move, caseId, caseCycleId, branchId, userId }, caseId);
  }
  // Positions count from 1: the second device under the reference `R7` gets the label `R7-2`.
  for (const [index, device] of devices.entries()) {
    const place = {
      caseId,
      caseCycleId,
      branchId,
      itemIndex: index + 1,
      labelCode: `${reference}-${index + 1}`,
    };
    const priced = { ...place, ...deviceColumns(device), ...priceColumns(status, device.price, shop.now) };
    const caseItemId = await writer.create(caseItems, priced, caseId);
    // Without a price there is nothing to quote. A pending repair has its prices only as a sum, in
    // the estimate of the case.
    if (device.price === null || status === 'pending') continue;
    const version = {
      caseId,
      caseItemId,
      branchId,
      version: 1,
      amount: device.price,
      laborPrice: device.price,
    };
    const answer = answerTo(status);
    const decided = answer === 'pending' ? {} : { status: answer, decidedAt: shop.now };
    await writer.create(quoteVersions, { ...version, ...decided }, caseId);
  }
  if (deposit === 0) return;
  // The list does not say how the deposit was paid. Cash is assumed, but it is not in the drawer of today.
  const paid = {
    id: newId(shop.now),
    customerId: customer.id,
    caseId,
    branchId,
    currency,
    receivedAt,
    amount: deposit,
    type: 'deposit',
    method: 'cash',
    number: await nextPayment(shop, importer),
  } as const;
  // The payment's id is made beforehand, so that this call can name it before `bookPayment` runs.
  await leaveToFormerProgram(shop, paid.id);
  const paymentId = await bookPayment(shop, importer, paid, [{ caseId, amount: deposit }]);
  // `bookPayment` is given the shop and not the writer, so the writer learns of the payment and
  // its allocations only here.
  writer.note(payments, paymentId, caseId);
  for (const share of await shop.find(paymentAllocations, sql`payment_id = ${paymentId}`)) {
    writer.note(paymentAllocations, share.id, caseId);
  }
}

/** The customer's answer to the price, concluded from the status. */
function answerTo(status: CaseStatus): 'pending' | 'accepted' | 'refused' {
  // Every status apart from these two and `quote_refused` counts as accepted, including any that
  // is added to the codes later.
  if (status === 'pending' || status === 'inspected') return 'pending';
  return status === 'quote_refused' ? 'refused' : 'accepted';
}

/**
 * An inspected device at 5000 has 5000 proposed, nothing agreed and no decision time. Under an
 * accepting status, 5000 is also agreed, at `now`. Without a price, labor is 0 while the proposed
 * price stays null.
 */
function priceColumns(status: CaseStatus, price: number | null, now: number) {
  if (status === 'pending') return {};
  const decision = answerTo(status);
  return {
    decision,
    decisionAt: decision === 'pending' ? null : now,
    laborPrice: price ?? 0,
    proposedPrice: price,
    agreedPrice: decision === 'accepted' ? price : null,
  };
}
