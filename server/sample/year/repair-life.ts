/*
 * Draws the course of a repair as dated changes of status. The ending picks a list of waits, and
 * lifeOf walks it once, counting each wait from the change before it, so the order of the list is
 * the order of the moves.
 */
import type { CaseStatus } from '#core/codes/cases.ts';
import type { Random } from '../random.ts';
import type { OpeningHours } from './opening-hours.ts';

export interface Move {
  readonly to: CaseStatus;
  readonly at: number;
}

export type Ending = 'repaired' | 'refused' | 'cancelled';

/** The hours before a change of status: usually, and in rare cases. */
interface Wait {
  readonly to: CaseStatus;
  readonly usual: readonly [number, number];
  readonly long?: readonly [chance: number, least: number, most: number];
}

const inspected: Wait = { to: 'inspected', usual: [0.3, 6], long: [0.06, 10, 30] };
/**
 * lifeOf finds this step by identity, so the repaired list must hold this very object. An equal
 * copy would not be swapped for the wait for parts.
 */
const inProgress: Wait = { to: 'in_progress', usual: [0.2, 5] };

const waits: Readonly<Record<Ending | 'ordered', readonly Wait[]>> = {
  cancelled: [{ to: 'cancelled', usual: [0.5, 9] }],
  refused: [
    inspected,
    { to: 'quote_refused', usual: [0.3, 9], long: [0.1, 10, 40] },
    { to: 'returned_unrepaired', usual: [1, 30], long: [0.06, 60, 200] },
  ],
  repaired: [
    inspected,
    { to: 'quote_accepted', usual: [0.2, 6], long: [0.1, 10, 40] },
    inProgress,
    { to: 'completed', usual: [0.5, 8], long: [0.06, 15, 50] },
    { to: 'ready_for_pickup', usual: [0.1, 1] },
    { to: 'delivered', usual: [1, 25], long: [0.13, 40, 150] },
  ],
  ordered: [
    { to: 'waiting_parts', usual: [0.1, 2] },
    { ...inProgress, usual: [9, 45], long: [0.1, 80, 220] },
  ],
};

/** All changes of status that a repair will go through, including future ones. */
export function lifeOf(random: Random, hours: OpeningHours, receivedAt: number, ending: Ending): Move[] {
  const isOrdered = ending === 'repaired' && random.chance(0.15);
  const steps = waits[ending].flatMap((wait) => (isOrdered && wait === inProgress ? waits.ordered : [wait]));
  let at = receivedAt;
  return steps.map(({ to, usual, long }) => {
    // For inspected and a draw of 0.5, the usual wait is 0.3 + 0.5 * 5.7 = 3.15 hours and the rare
    // one 10 + 0.5 * 20 = 20.
    const [least, most] = long && random.chance(long[0]) ? [long[1], long[2]] : usual;
    at = hours.after(at, least + random.next() * (most - least));
    return { to, at };
  });
}
