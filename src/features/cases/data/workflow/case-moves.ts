import type { Permission } from '#core/auth/permissions.ts';
import { currentPermissionsProvider, currentSessionProvider } from '#core/auth/session.ts';
import { type CaseStatus, caseStatuses } from '#core/codes/cases.ts';
import { service } from '#core/providers/index.ts';
import { type CaseCommand, findCaseTransition } from './case-transitions.ts';

/** What a move asks for beside the right to change a status: each writes more than that into the repair. */
const furtherRights: Partial<Record<CaseCommand, Permission>> = {
  SaveDiagnosis: 'cases.edit',
  RequoteCase: 'cases.set_price',
  CancelCase: 'cases.cancel',
  ReopenCase: 'cases.reopen',
};

/**
 * The moves that the signed-in member may make. Wherever a repair can be moved from, this decides what is offered.
 *
 *     const moves = useWatch(caseMovesProvider);
 *     moves.allows(repair.status, 'delivered')
 */
export interface CaseMoves {
  allows(from: CaseStatus, to: CaseStatus): boolean;
  /** Whether there is any. */
  leadFrom(status: CaseStatus): boolean;
}

export const caseMovesProvider = service('caseMoves', (ref) =>
  movesOf(ref.watch(currentPermissionsProvider), ref.watch(currentSessionProvider)?.user.statusTargets),
);

/** A role can leave some steps to others: `targets` are the statuses that it leads to, if not to all. */
export function movesOf(permissions: ReadonlySet<Permission>, targets?: readonly string[]): CaseMoves {
  function allows(from: CaseStatus, to: CaseStatus): boolean {
    const found = findCaseTransition(from, to);
    if (found.kind !== 'direct' || !permissions.has('cases.change_status')) return false;
    if (targets && !targets.includes(to)) return false;
    const right = furtherRights[found.transition.command];
    return right === undefined || permissions.has(right);
  }
  return { allows, leadFrom: (status) => caseStatuses.all.some((to) => allows(status, to)) };
}

/** Whether a member may take devices in again that were given back. A cancelled repair stays cancelled. */
export function mayReopen(status: CaseStatus, permissions: ReadonlySet<Permission>): boolean {
  return (status === 'delivered' || status === 'returned_unrepaired') && permissions.has('cases.reopen');
}
