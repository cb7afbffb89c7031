import type { CaseStatus } from '#core/codes/cases.ts';
import type { SyncWriter } from '#core/sync/sync-writer.ts';
import type { CaseSummary } from '../case-summary.ts';
import { caseTransitionTable } from './case-transitions.ts';
import { moveCaseStatus } from './move-case-status.ts';

type Repair = Pick<CaseSummary, 'id' | 'status'>;

/** What became of one of the repairs: it moved, its status did not allow the move, or an error stopped it. */
export type MoveOutcome = 'ok' | 'notAllowed' | { readonly error: unknown };

/** The statuses that at least one of these repairs can get without further questions, in the order of the table. */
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
  /** Called after each repair with its outcome. */
  readonly moved: (id: string, outcome: MoveOutcome) => void;
}

/** Moves repairs one by one. If one fails, the others still move. */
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
