import type { CaseStatus } from '#core/codes/cases.ts';

export interface Move {
  readonly to: CaseStatus;
  readonly at: number;
}

/**
 * How long a device was worked on, from the start until it was done, and how much of that time was spent waiting for
 * parts. `moves` must be in order. Undefined if the start or end was never recorded.
 */
export function repairTime(moves: readonly Move[]): { whole: number; waiting: number } | undefined {
  const begun = moves.findIndex(({ to }) => to === 'in_progress');
  const done = moves.findIndex(({ to }, index) => index > begun && to === 'completed');
  if (begun < 0 || done < 0) return undefined;
  let waiting = 0;
  for (let index = begun; index < done; index += 1) {
    if (moves[index]!.to === 'waiting_parts') waiting += moves[index + 1]!.at - moves[index]!.at;
  }
  return { whole: moves[done]!.at - moves[begun]!.at, waiting };
}
