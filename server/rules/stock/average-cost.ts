import type { Row } from '#core/db/table.ts';
import type { stockMovements } from '#core/db/tables/stock-movements.ts';
import { DAY } from '#core/time/durations.ts';
import { averageCostAfter } from '#features/parts/data/index.ts';

type Movement = Pick<
  Row<typeof stockMovements>,
  'type' | 'qty' | 'unitCost' | 'reason' | 'occurredAt' | 'casePartId' | 'batchId'
>;

/** What a piece of a part costs on average, by all of its movements in order. Only purchases change it. */
export function averageCostOf(movements: readonly Movement[]): number | null {
  let qty = 0;
  let averageCost: number | null = null;
  for (const { movement, came } of asItWas(movements)) {
    const isBought = movement.type === 'purchase' || movement.type === 'initial';
    if (isBought && came !== 0 && movement.unitCost !== null) {
      averageCost = averageCostAfter({ qty, averageCost }, { qty: came, unitCost: movement.unitCost });
    }
    qty += came;
  }
  return averageCost;
}

interface Told {
  readonly movement: Movement;
  /** The pieces that really came with it, or left. */
  came: number;
  /** The pieces that were typed by mistake. */
  slipped: number;
}

/**
 * The movements as if nobody had made a mistake. Whoever types 50 pieces for 5 corrects the stock soon after, maybe
 * after the next delivery: what the other 45 would have cost must not count. A part that a repair or a customer gave
 * back never left.
 */
function asItWas(movements: readonly Movement[]): readonly Told[] {
  const told: Told[] = [];
  const arrivals: Told[] = [];
  const taken = new Map<string | null, Told>();
  for (const movement of movements) {
    const { type, qty, casePartId, batchId } = movement;
    const next = { movement, came: qty, slipped: 0 };
    const taker = casePartId ?? batchId;
    if (type === 'case_use' || type === 'sale') taken.set(taker, next);
    const given = type === 'case_return' || type === 'sale_return' ? taken.get(taker) : undefined;
    if (given) {
      given.came += qty;
      next.came = 0;
    }
    const wrong = wrongArrival(arrivals, movement);
    if (wrong) {
      // Of pieces that turn up, only those that were taken for a mistake belong to the delivery.
      const corrected = Math.min(qty, wrong.slipped);
      wrong.came += corrected;
      wrong.slipped -= corrected;
      next.came -= corrected;
    }
    told.push(next);
    if (next.came > 0) arrivals.push(next);
  }
  return told;
}

/** How long people take to notice that they have typed a wrong delivery. */
const NOTICED = 2 * DAY;

/** The arrival that a movement corrects, if it does. */
function wrongArrival(
  arrivals: readonly Told[],
  { type, reason, qty, occurredAt }: Movement,
): Told | undefined {
  if (type !== 'adjustment' || reason === 'damaged' || reason === 'lost') return undefined;
  // Pieces that turn up after all have come, however late.
  if (qty > 0) return arrivals.findLast(({ slipped }) => slipped > 0);
  const recent = arrivals.filter(({ movement }) => occurredAt - movement.occurredAt < NOTICED);
  // A delivery of just as many pieces may have been typed anew since. Otherwise it is the latest that had so many.
  return recent.find(({ came }) => came === -qty) ?? recent.findLast(({ came }) => came > -qty);
}
