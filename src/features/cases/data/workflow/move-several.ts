import type { CaseStatus } from '#core/codes/cases.ts';
import type { SyncWriter } from '#core/sync/sync-writer.ts';
import type { CaseSummary } from '../case-summary.ts';
import { caseTransitionTable } from './case-transitions.ts';
import { moveCaseStatus } from './move-case-status.ts';

type Repair = Pick<CaseSummary, 'id' | 'status'>;

/** How it went with one of several: it moved, it cannot go there from where it was, or it failed with an error. */
export type MoveOutcome = 'ok' | 'notAllowed' | { readonly error: unknown };

/** Where some of these repairs can go without being asked for more, in the order of the table of moves. */
export function targetsOfSeveral(repairs: readonly Repair[]): CaseStatus[] {
  const targets = plainMoves
    .filter(({ from }) => repairs.some(({ status }) => status === from))
    .map(({ to }) => to);
  return [...new Set(targets)];
}

const plainMoves = caseTransitionTable.filter(({ command }) => command === 'TransitionCaseStatus');

interface SeveralMoves {
  readonly repairs: readonly Repair[];
  readonly to: CaseStatus;
  /** Is called after each of them with how it went. */
  readonly moved: (id: string, outcome: MoveOutcome) => void;
}

/** Moves repairs one after the other. One that fails leaves the others as they are. */
export async function moveSeveral(writer: SyncWriter, { repairs, to, moved }: SeveralMoves): Promise<void> {
  for (const repair of repairs) moved(repair.id, await moveOne(writer, repair, to));
}

async function moveOne(writer: SyncWriter, { id, status }: Repair, to: CaseStatus): Promise<MoveOutcome> {
  if (!plainMoves.some((move) => move.from === status && move.to === to)) return 'notAllowed';
  try {
    await writer.transaction(moveCaseStatus, { caseId: id, to });
    return 'ok';
  } catch (error) {
    return { error };
  }
}
