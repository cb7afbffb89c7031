import type { Permission } from '#core/auth/permissions.ts';
import { currentPermissionsProvider, currentSessionProvider } from '#core/auth/session.ts';
import { type CaseStatus, caseStatuses } from '#core/codes/cases.ts';
import { service } from '#core/providers/index.ts';
import { awaitsAnswer, type CaseCommand, canComeBack, findCaseTransition } from './case-transitions.ts';

/**
 * Rights that a move needs besides `cases.change_status`, because it also writes a diagnosis, a price or the like.
 */
const furtherRights: Partial<Record<CaseCommand, Permission>> = {
  SaveDiagnosis: 'cases.edit',
  RequoteCase: 'cases.set_price',
  CancelCase: 'cases.cancel',
  ReopenCase: 'cases.reopen',
};

/**
 * The moves that the signed-in member may make. Every screen that offers moves asks this.
 *
 *     const moves = useWatch(caseMovesProvider);
 *     moves.allows(repair.status, 'delivered')
 */
export interface CaseMoves {
  allows(from: CaseStatus, to: CaseStatus): boolean;
  /** Whether any move is possible from this status. */
  leadFrom(status: CaseStatus): boolean;
}

export const caseMovesProvider = service('caseMoves', (ref) =>
  movesOf(ref.watch(currentPermissionsProvider), ref.watch(currentSessionProvider)?.user.statusTargets),
);

/** Roles can limit which statuses a member may give: `targets` lists those. Without it, all are allowed. */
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

/** Whether a member may note that the customer thinks better of their answer, for which they count as asked again. */
export function mayChangeAnswer(status: CaseStatus, { allows }: CaseMoves): boolean {
  if (awaitsAnswer(status)) return false;
  return allows(status, 'inspected') || (allows(status, 'in_progress') && allows('in_progress', 'inspected'));
}

interface Reopened {
  readonly status: CaseStatus;
  readonly currentCycle: number;
  readonly isCustomerForgotten?: boolean;
}

/** Whether a member may reopen this repair. Nobody would know whom to call about one of an anonymised customer. */
export function mayReopen(repair: Reopened, permissions: ReadonlySet<Permission>): boolean {
  return canComeBack(repair) && !repair.isCustomerForgotten && permissions.has('cases.reopen');
}
