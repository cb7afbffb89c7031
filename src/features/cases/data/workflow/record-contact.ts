import type { ContactChannel, ContactOutcome } from '#core/codes/contacts.ts';
import { trimToNull } from '#core/data/trim-to-null.ts';
import { caseContacts } from '#core/db/tables/case-contacts.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { findMisjudgedNumbers } from '#features/customers/data/index.ts';
import { changeCase, type StoredCase } from '../change-case.ts';
import { refuseImpossible, writeStatus } from './move-case-status.ts';

/** A time that somebody called or wrote to the customer, or tried to. */
export interface CaseContact {
  readonly channel: ContactChannel;
  readonly outcome: ContactOutcome;
  readonly context: 'quote' | 'ready' | 'payment' | 'uncollected' | 'other';
  readonly note?: string;
  readonly phoneUsed?: string | null;
  /** The message, if the customer was written to. */
  readonly messageId?: string | null;
  /** When the customer wants to be called back. */
  readonly callbackAt?: number | null;
}

interface Call {
  readonly caseId: string;
  readonly contact: CaseContact;
  /** The customer now knows that the device is ready, so the repair becomes `ready_for_pickup`. */
  readonly advanceToReady?: boolean;
}

/** Notes a contact with the customer. Returns its id. */
export function recordContact(
  tx: SyncTransaction,
  { caseId, contact, advanceToReady = false }: Call,
): Promise<string> {
  return changeCase(tx, caseId, async (repair) => {
    if (advanceToReady) refuseImpossible(repair.status, 'ready_for_pickup');
    const contactId = await addContact(tx, repair, contact);
    if (advanceToReady) await writeStatus(tx, repair, 'ready_for_pickup');
    return contactId;
  });
}

/** Notes a contact as part of a larger action. */
export async function addContact(
  tx: SyncTransaction,
  { id: caseId, customerId }: StoredCase,
  { note, phoneUsed = null, callbackAt = null, ...contact }: CaseContact,
): Promise<string> {
  const told = { messageId: null, ...contact, customerId, phoneUsed, occurredAt: tx.now };
  for (const { id, ...judged } of await findMisjudgedNumbers(tx, told)) {
    await tx.asServerData().update(customerPhones, id, judged);
  }
  return tx.create(caseContacts, {
    ...told,
    caseId,
    callbackAt,
    note: trimToNull(note),
    userId: tx.actor.userId,
  });
}
