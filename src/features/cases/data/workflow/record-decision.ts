import type { CaseStatus } from '#core/codes/cases.ts';
import { notDeleted } from '#core/db/conditions.ts';
import { RowMissing } from '#core/db/row-missing.ts';
import { sql } from '#core/db/sql.ts';
import { pick, type Row } from '#core/db/table.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { quoteVersions } from '#core/db/tables/quote-versions.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { changeCase, type StoredCase } from '../change-case.ts';
import { addPriceVersion, openOffer, readPricedDevice } from './device-prices.ts';
import { refuseImpossible, writeStatus } from './move-case-status.ts';
import { noteGivenUp } from './note-given-up.ts';
import { addContact, type CaseContact } from './record-contact.ts';

/** The customer's answer to the price of one device. */
export interface DecisionEntry {
  readonly itemId: string;
  readonly isAccepted: boolean;
  /** A price that was agreed in place of the offered one. */
  readonly price?: number | null;
  /**
   * What the customer answered to. If the price has changed since, or a colleague has found that nothing can be done, their
   * answer does not count.
   */
  readonly seen?: Partial<Pick<Row<typeof caseItems>, 'proposedPrice' | 'decision'>>;
}

export interface Decision {
  readonly caseId: string;
  readonly entries: readonly DecisionEntry[];
  /** Undefined if the customer answered at the counter. */
  readonly contact?: CaseContact | undefined;
}

/** Records the customer's answers to the offered prices. Returns the new status of the repair. */
export function recordCustomerDecision(tx: SyncTransaction, decision: Decision): Promise<CaseStatus> {
  return changeCase(tx, decision.caseId, (repair) => addAnswers(tx, repair, decision));
}

/** Records the answers as part of a larger action. */
export async function addAnswers(
  tx: SyncTransaction,
  repair: StoredCase,
  { entries, contact }: Omit<Decision, 'caseId'>,
): Promise<CaseStatus> {
  const { id: caseId } = repair;
  const contactId = contact ? await addContact(tx, repair, contact) : null;
  const decided = {
    decidedAt: tx.now,
    caseContactId: contactId,
    decidedVia: contact?.channel ?? 'counter',
  };
  for (const entry of entries) await decide(tx, repair, entry, decided);

  const devices = await tx.all(
    sql`SELECT decision FROM ${caseItems}
        WHERE case_id = ${caseId} AND cycle = ${repair.currentCycle} AND ${notDeleted()}`,
    pick(caseItems, 'decision'),
  );
  // The devices of a visit can reach this one later than the visit itself. Until then, nobody has said no.
  if (devices.every(({ decision }) => decision === 'pending')) throw new RowMissing(caseItems, caseId);
  const to = statusAfterAnswers(devices.some(({ decision }) => decision === 'accepted'));
  refuseImpossible(repair.status, to);
  await writeStatus(tx, repair, to, { action: 'decision', expected_target: to });
  return to;
}

/** One accepted device is enough, even if it was accepted earlier and all others are refused. */
export function statusAfterAnswers(isAnyAccepted: boolean): CaseStatus {
  return isAnyAccepted ? 'quote_accepted' : 'quote_refused';
}

async function decide(
  tx: SyncTransaction,
  repair: StoredCase,
  { itemId, isAccepted, price, seen }: DecisionEntry,
  decided: { decidedAt: number; caseContactId: string | null; decidedVia: string },
): Promise<void> {
  const priced = await readPricedDevice(tx, repair, itemId);
  const offer = openOffer(priced);
  const offered = offer?.amount ?? priced.device.proposedPrice;
  const agreed = price ?? offered;
  const decision = isAccepted ? 'accepted' : 'refused';
  const decisionAt = decided.decidedAt;
  const answer = { decision, decisionAt, ...(isAccepted && { agreedPrice: agreed }) } as const;
  await tx.update(caseItems, itemId, answer, { seen });
  if (!isAccepted) await noteGivenUp(tx, priced.device);

  const isBargain = isAccepted && agreed !== null && agreed !== offered;
  if (offer) {
    await tx.update(quoteVersions, offer.id, { status: isBargain ? 'superseded' : decision, ...decided });
  }
  if (!isBargain) return;
  await addPriceVersion(tx, priced, {
    ...decided,
    amount: agreed,
    previousAmount: offered,
    laborPrice: offer?.laborPrice ?? null,
    reason: 'other',
    status: 'accepted',
  });
}
