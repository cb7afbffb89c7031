import type { CasePriority } from '#core/codes/cases.ts';
import type { PaymentMethod } from '#core/codes/payments.ts';
import { newId } from '#core/data/new-id.ts';
import { trimToNull } from '#core/data/trim-to-null.ts';
import { isSampleRow } from '#core/db/sample-rows.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customers } from '#core/db/tables/customers.ts';
import type { SealedFile } from '#core/files/attachment-store.ts';
import { addItemSecret } from '#core/files/item-secrets/pending-item-secrets.ts';
import type { Currency } from '#core/money/currency.ts';
import { nextReference } from '#core/sync/reference-numbers.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { createCustomer, customerToServe } from '#features/customers/data/index.ts';
import { recordCasePayment } from '#features/payments/data/index.ts';
import { billByTodaysTerms } from '../bill/terms-of-today.ts';
import { type DeviceInput, deviceColumns } from '../device/device-input.ts';
import { newTrackingToken } from './tracking-token.ts';

/** A repair as it is taken in. Amounts are in centimes, times in milliseconds since the epoch. */
export interface IntakeSubmission {
  /** Made with the empty form and kept in its draft. Saving the form twice still makes one repair. */
  readonly id: string;
  readonly customer: KnownCustomer | NewCustomer;
  readonly devices: readonly IntakeDevice[];
  readonly priority: CasePriority;
  readonly estimatedPrice?: number | null;
  readonly promisedAt?: number | null;
  readonly technicianId?: string | null;
  readonly notes?: string;
  /** The customer agreed to the shop's terms. */
  readonly consentAccepted?: boolean;
  readonly deposit?: { readonly amount: number; readonly method: PaymentMethod } | undefined;
}

export interface IntakeDevice extends DeviceInput {
  readonly photos?: readonly SealedFile[];
}

interface KnownCustomer {
  readonly id: string;
}

/** Phone numbers in international form. */
interface NewCustomer {
  readonly name: string;
  readonly phone: string;
  readonly secondPhone?: string | undefined;
}

export interface SavedIntake {
  readonly caseId: string;
  /** In the order of the submission's devices. */
  readonly itemIds: readonly string[];
}

interface Circumstances {
  readonly currency: Currency;
  readonly isOffline: boolean;
}

/**
 * Saves an intake whole: a new customer, the repair, its devices with unlock codes and photos, and the deposit. If it
 * throws, nothing was written and the same submission can be saved again. It throws `PhoneAlreadyUsed` if a new
 * customer's number belongs to somebody else, and `CashRegisterClosed` if no cash can be taken now.
 */
export async function saveIntake(
  tx: SyncTransaction,
  submission: IntakeSubmission,
  circumstances: Circumstances,
): Promise<SavedIntake> {
  const { id: caseId, devices, deposit } = submission;
  const saved = await findSaved(tx, caseId);
  if (saved) {
    // The member may have taken more photos since the first attempt.
    await attachPhotos(tx, saved, devices);
    return saved;
  }
  const customerId = await customerOf(tx, submission);
  // A repair for a sample customer is a sample, too. The server does not know that customer and would refuse the
  // repair.
  const [isDemo, reference] = await Promise.all([
    isSampleRow(tx, customerId),
    nextReference(tx, 'case_reference'),
  ]);
  const itemIds = await addCase(tx, { ...submission, customerId, isDemo, reference }, circumstances);
  await attachPhotos(tx, { caseId, itemIds }, devices);
  if (deposit) {
    const payment = { id: newId(), caseId, type: 'deposit', ...deposit } as const;
    await recordCasePayment(tx.asOwnAction(), payment);
  }
  return { caseId, itemIds };
}

/** The repair may exist already: somebody saves again if they never saw the answer to the first attempt. */
async function findSaved(tx: SyncTransaction, caseId: string): Promise<SavedIntake | undefined> {
  const id = pick(cases, 'id');
  if (!(await tx.first(sql`SELECT id FROM ${cases} WHERE id = ${caseId}`, id))) return undefined;
  const items = sql`SELECT id FROM ${caseItems} WHERE case_id = ${caseId} AND cycle = 1 ORDER BY item_index`;
  return { caseId, itemIds: (await tx.all(items, id)).map((item) => item.id) };
}

async function attachPhotos(
  tx: SyncTransaction,
  { caseId, itemIds }: SavedIntake,
  devices: readonly IntakeDevice[],
): Promise<void> {
  for (const [index, attachableId] of itemIds.entries()) {
    const purpose = { attachableType: 'case_item', attachableId, kind: 'photo_intake', caseId } as const;
    for (const photo of devices[index]?.photos ?? []) await photo.attach(tx, purpose);
  }
}

const noVisits = { casesCount: 0, openCasesCount: 0, firstVisitAt: null };

/** Finds or creates the customer, and counts this visit as the server will. */
async function customerOf(tx: SyncTransaction, { customer: given }: IntakeSubmission): Promise<string> {
  const isKnown = 'id' in given;
  const id = isKnown ? given.id : await createCustomer(tx, asCustomer(given));
  const { casesCount, openCasesCount, firstVisitAt } = isKnown
    ? await customerToServe(tx, tx.actor.tenantId, id)
    : noVisits;
  await tx.update(customers, id, {
    casesCount: casesCount + 1,
    openCasesCount: openCasesCount + 1,
    firstVisitAt: firstVisitAt ?? tx.now,
    lastVisitAt: tx.now,
  });
  return id;
}

function asCustomer({ name, phone, secondPhone }: NewCustomer) {
  const mobile = { label: 'mobile', isPrimary: false, isWhatsapp: true } as const;
  const others = secondPhone ? [{ ...mobile, phone: secondPhone }] : [];
  return { name, phones: [{ ...mobile, phone, isPrimary: true }, ...others] };
}

interface NewCase extends IntakeSubmission {
  readonly customerId: string;
  readonly isDemo: boolean;
  readonly reference: string;
}

async function addCase(
  tx: SyncTransaction,
  { id: caseId, customerId, devices, isDemo, reference, ...submission }: NewCase,
  { currency, isOffline }: Circumstances,
): Promise<string[]> {
  const { technicianId = null, consentAccepted = false } = submission;
  const { tenantId, userId } = tx.actor;
  const caseCycleId = newId();
  await tx.create(
    cases,
    {
      reference,
      customerId,
      currency,
      technicianId,
      consentAccepted,
      status: 'pending',
      statusChangedAt: tx.now,
      priority: submission.priority,
      receivedBy: userId,
      receivedAt: tx.now,
      promisedAt: submission.promisedAt ?? null,
      currentCycleId: caseCycleId,
      estimatedPrice: submission.estimatedPrice ?? null,
      intakeNotes: trimToNull(submission.notes),
      consentAcceptedAt: consentAccepted ? tx.now : null,
      trackingToken: newTrackingToken(),
      createdOffline: isOffline,
      ...(isDemo && { isDemo }),
    },
    { id: caseId },
  );
  const bill = await billByTodaysTerms(tx, tenantId, { currency });
  const cycle = { caseId, number: 1, technicianId, openedBy: userId, openedAt: tx.now, bill };
  await tx.create(caseCycles, cycle, { id: caseCycleId });

  const itemIds: string[] = [];
  for (const [index, device] of devices.entries()) {
    const itemIndex = index + 1;
    const place = { caseId, caseCycleId, itemIndex, labelCode: `${reference}-${itemIndex}` };
    const caseItemId = await tx.create(caseItems, { ...place, ...deviceColumns(device) });
    itemIds.push(caseItemId);
    if (!device.secret || isDemo) continue;
    await addItemSecret(tx, { caseItemId, tenantId, caseId, createdAt: tx.now }, device.secret);
  }
  return itemIds;
}
