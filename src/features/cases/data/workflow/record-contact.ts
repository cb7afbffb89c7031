import type { ContactChannel, ContactOutcome } from '#core/codes/contacts.ts';
import { trimToNull } from '#core/data/trim-to-null.ts';
import { caseContacts } from '#core/db/tables/case-contacts.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { judgeNumber } from '#features/customers/data/index.ts';
import { changeCase, type StoredCase } from '../change-case.ts';
import { refuseImpossible, writeStatus } from './move-case-status.ts';

/** One time that somebody spoke to a customer, or tried to. */
export interface CaseContact {
  readonly channel: ContactChannel;
  readonly outcome: ContactOutcome;
  readonly context: 'quote' | 'ready' | 'payment' | 'uncollected' | 'other';
  readonly note?: string;
  readonly phoneUsed?: string | null;
  /** The message that this contact was. */
  readonly messageId?: string | null;
  /** When to call back. */
  readonly callbackAt?: number | null;
}

interface Call {
  readonly caseId: string;
  readonly contact: CaseContact;
  /** The customer was told to fetch the device: the repair moves on with it. */
  readonly advanceToReady?: boolean;
}

/** Notes that the customer was called; returns the id of the note. */
export function recordContact(
  tx: SyncTransaction,
  { caseId, contact, advanceToReady = false }: Call,
): Promise<string> {
  return changeCase(tx, caseId, async (repair) => {
    if (advanceToReady) refuseImpossible(repair.status, 'ready_for_pickup');
    const contactId = await addContact(tx, repair, contact);
    if (advanceToReady) await writeStatus(tx, caseId, 'ready_for_pickup');
    return contactId;
  });
}

/** The part of a larger step that notes the contact. */
export async function addContact(
  tx: SyncTransaction,
  { id: caseId, customerId }: StoredCase,
  { note, phoneUsed = null, callbackAt = null, ...contact }: CaseContact,
): Promise<string> {
  const told = { messageId: null, ...contact, customerId, phoneUsed, occurredAt: tx.now };
  for (const { id, ...judged } of await judgeNumber(tx, told)) {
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
