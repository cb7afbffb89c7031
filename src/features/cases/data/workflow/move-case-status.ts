import { type CaseStatus, caseStatuses } from '#core/codes/cases.ts';
import { trimToNull } from '#core/data/trim-to-null.ts';
import type { PartialRow } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import type { ErrorKey } from '#core/l10n/error-texts.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import type { TextValues } from '#core/l10n/text.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import type { WireRow } from '#core/sync/wire.ts';
import { changeCase, ofVisit, type StoredCase } from '../change-case.ts';
import { isTransitionAllowed } from './case-transitions.ts';
import { statusTimes } from './status-times.ts';

/** The repair cannot get this status from the one that it has now. */
export class InvalidTransition extends ExplainedError {
  override name = 'InvalidTransition';

  constructor(from: string, to: CaseStatus) {
    super(`InvalidTransition(${from} -> ${to})`, ...whyImpossible(from, to));
  }
}

/**
 * Screens only offer possible moves, so a colleague must have moved the repair first. The message says where it is
 * now.
 */
function whyImpossible(from: string, to: CaseStatus): [ErrorKey, TextValues?] {
  const { labels } = caseStatuses;
  if (!caseStatuses.has(from)) return ['errors.invalid_transition'];
  if (from === to) return ['errors.invalid_transition.detail_same', { to: labels[to] }];
  return ['errors.invalid_status_transition.detail_sync', { current: labels[from], requested: labels[to] }];
}

interface Move {
  readonly caseId: string;
  readonly to: CaseStatus;
  readonly note?: string | undefined;
}

/** Makes a move that needs nothing but the new status. */
export function moveCaseStatus(tx: SyncTransaction, { caseId, to, note }: Move): Promise<void> {
  return changeCase(tx, caseId, async (repair) => {
    refuseImpossible(repair.status, to);
    const written = trimToNull(note);
    await writeStatus(tx, repair, to, written === null ? {} : { note: written });
  });
}

/** Throws if this move does not exist. `from` may be a status that only a later version of the app knows. */
export function refuseImpossible(from: string, to: CaseStatus): void {
  if (!caseStatuses.has(from) || !isTransitionAllowed(from, to)) throw new InvalidTransition(from, to);
}

/**
 * Writes a new status as part of a larger action, which `meta` describes to the server. The server sets the times that
 * belong to the status. Until its answer, this device shows its own.
 */
export async function writeStatus(
  tx: SyncTransaction,
  repair: Pick<StoredCase, 'id' | 'currentCycleId'>,
  to: CaseStatus,
  meta: WireRow = {},
  seen?: PartialRow<typeof cases>,
): Promise<void> {
  await tx.transition(cases, repair.id, to, { meta: { ...meta, ...ofVisit(repair) }, seen });
  const times = { ...statusTimes(to, tx.now, tx.actor.userId), statusChangedAt: tx.now };
  await tx.asServerData().update(cases, repair.id, times);
}
