import { type CaseStatus, caseStatuses } from '#core/codes/cases.ts';
import { trimToNull } from '#core/data/trim-to-null.ts';
import { cases } from '#core/db/tables/cases.ts';
import type { ErrorKey } from '#core/l10n/error-texts.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import type { TextValues } from '#core/l10n/text.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import type { WireRow } from '#core/sync/wire.ts';
import { changeCase } from '../change-case.ts';
import { isTransitionAllowed } from './case-transitions.ts';
import { statusTimes } from './status-times.ts';

/** The repair has moved on since the screen showed it, or was never where this move begins. */
export class InvalidTransition extends ExplainedError {
  override name = 'InvalidTransition';

  constructor(from: string, to: CaseStatus) {
    super(`InvalidTransition(${from} -> ${to})`, ...whyImpossible(from, to));
  }
}

/** Screens offer what a repair can do, so somebody else has been faster: people read where it stands now. */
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

/** Moves a repair to a status that needs nothing more. */
export function moveCaseStatus(tx: SyncTransaction, { caseId, to, note }: Move): Promise<void> {
  return changeCase(tx, caseId, async (repair) => {
    refuseImpossible(repair.status, to);
    const written = trimToNull(note);
    await writeStatus(tx, caseId, to, written === null ? {} : { note: written });
  });
}

/** `from` is the status as it is stored. One that this version does not know leads nowhere. */
export function refuseImpossible(from: string, to: CaseStatus): void {
  if (!caseStatuses.has(from) || !isTransitionAllowed(from, to)) throw new InvalidTransition(from, to);
}

/**
 * The part of a larger step that changes the status: `meta` tells the server which step it was. The times that go with it
 * are the server's; until it has heard of the move, this device's own stand in their place.
 */
export async function writeStatus(
  tx: SyncTransaction,
  caseId: string,
  to: CaseStatus,
  meta: WireRow = {},
): Promise<void> {
  await tx.transition(cases, caseId, to, { meta });
  const times = { ...statusTimes(to, tx.now, tx.actor.userId), statusChangedAt: tx.now };
  await tx.asServerData().update(cases, caseId, times);
}
