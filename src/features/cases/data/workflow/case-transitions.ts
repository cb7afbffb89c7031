import { type CaseStatus, isClosedStatus } from '#core/codes/cases.ts';

/** The action that carries out a move. `TransitionCaseStatus` needs only the new status; the others ask for more. */
export type CaseCommand =
  | 'SaveDiagnosis'
  | 'RecordCustomerDecision'
  | 'TransitionCaseStatus'
  | 'RequoteCase'
  | 'HandOverCase'
  | 'ReturnCaseUnrepaired'
  | 'CancelCase'
  | 'ReopenCase';

export interface CaseTransition {
  readonly code: string;
  readonly from: CaseStatus;
  readonly to: CaseStatus;
  readonly command: CaseCommand;
}

/** All moves that a repair can make. None leads out of `cancelled`. */
export const caseTransitionTable: readonly CaseTransition[] = [
  { code: 'T1', from: 'pending', to: 'inspected', command: 'SaveDiagnosis' },
  { code: 'T2', from: 'pending', to: 'cancelled', command: 'CancelCase' },
  { code: 'T3', from: 'inspected', to: 'quote_accepted', command: 'RecordCustomerDecision' },
  { code: 'T4', from: 'inspected', to: 'quote_refused', command: 'RecordCustomerDecision' },
  { code: 'T5', from: 'quote_accepted', to: 'in_progress', command: 'TransitionCaseStatus' },
  { code: 'T6', from: 'quote_accepted', to: 'waiting_parts', command: 'TransitionCaseStatus' },
  { code: 'T7', from: 'waiting_parts', to: 'in_progress', command: 'TransitionCaseStatus' },
  { code: 'T8', from: 'in_progress', to: 'completed', command: 'TransitionCaseStatus' },
  { code: 'T9', from: 'in_progress', to: 'waiting_parts', command: 'TransitionCaseStatus' },
  { code: 'T10', from: 'in_progress', to: 'inspected', command: 'RequoteCase' },
  { code: 'T11', from: 'completed', to: 'ready_for_pickup', command: 'TransitionCaseStatus' },
  { code: 'T12', from: 'ready_for_pickup', to: 'delivered', command: 'HandOverCase' },
  { code: 'T13', from: 'quote_refused', to: 'returned_unrepaired', command: 'ReturnCaseUnrepaired' },
  { code: 'T14', from: 'quote_refused', to: 'inspected', command: 'RequoteCase' },
  { code: 'T15', from: 'delivered', to: 'pending', command: 'ReopenCase' },
  { code: 'T15', from: 'returned_unrepaired', to: 'pending', command: 'ReopenCase' },
];

/** Whether the customer still has to answer. Until then devices, diagnosis and prices can change. */
export function awaitsAnswer(status: string): boolean {
  return status === 'pending' || status === 'inspected';
}

/** Whether a price can still be offered, at once or after another step. */
export function canStillBePriced(status: CaseStatus): boolean {
  return (
    awaitsAnswer(status) ||
    (!isClosedStatus(status) && findCaseTransition(status, 'inspected').kind !== 'none')
  );
}

/**
 * Whether a repair can come back: its devices were handed back, or a return was cancelled. Then the warranty of the visit before
 * still holds.
 */
export function canComeBack({ status, currentCycle }: { status: string; currentCycle: number }): boolean {
  return isTransitionAllowed(status as CaseStatus, 'pending') || (status === 'cancelled' && currentCycle > 1);
}

/** The statuses that a repair can get next, in the order of the table. */
function caseTransitionTargets(from: CaseStatus): CaseStatus[] {
  return caseTransitionTable.filter((move) => move.from === from).map(({ to }) => to);
}

export function isTransitionAllowed(from: CaseStatus, to: CaseStatus): boolean {
  return directMove(from, to) !== undefined;
}

/** How to get from one status to another: at once, through one other status first, or not at all. */
type CaseTransitionLookup =
  | { readonly kind: 'direct'; readonly transition: CaseTransition }
  | { readonly kind: 'through'; readonly status: CaseStatus }
  | { readonly kind: 'none' };

export function findCaseTransition(from: CaseStatus, to: CaseStatus): CaseTransitionLookup {
  const transition = directMove(from, to);
  if (transition) return { kind: 'direct', transition };
  const status = caseTransitionTargets(from).find((between) => isTransitionAllowed(between, to));
  return status ? { kind: 'through', status } : { kind: 'none' };
}

function directMove(from: CaseStatus, to: CaseStatus): CaseTransition | undefined {
  return caseTransitionTable.find((move) => move.from === from && move.to === to);
}
