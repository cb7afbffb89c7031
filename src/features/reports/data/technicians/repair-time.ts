import type { CaseStatus } from '#core/codes/cases.ts';

export interface Move {
  readonly to: CaseStatus;
  readonly at: number;
}

/**
 * How long a device was worked on, from the first hand on it until it was done, and how much of that was spent on parts
 * to arrive. The moves are in order. `undefined` for a repair that never was noted as begun or done.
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
