import { sumOf } from '#core/data/group-by.ts';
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
  for (const { movement, came } of asItWas(withoutTakenBack(movements))) {
    const isBought = movement.type === 'purchase' || movement.type === 'initial';
    if (isBought && came !== 0 && movement.unitCost !== null) {
      averageCost = averageCostAfter({ qty, averageCost }, { qty: came, unitCost: movement.unitCost });
    }
    qty += came;
  }
  return averageCost;
}

/** The movements without the deliveries that somebody took back: about those, nothing has to be guessed. */
function withoutTakenBack(movements: readonly Movement[]): readonly Movement[] {
  const corrections = movements.filter(({ type, batchId }) => type === 'adjustment' && batchId !== null);
  const takenBack = new Set(corrections.map(({ batchId }) => batchId));
  return movements.filter(({ batchId }) => !takenBack.has(batchId));
}

interface Told {
  readonly movement: Movement;
  /** The pieces that really came with it, or left. */
  came: number;
}

/**
 * The movements as if nobody had made a mistake. Whoever types 50 pieces for 5 corrects the stock soon after, maybe
 * after the next delivery: what the other 45 would have cost must not count. A part that a repair or a customer gave
 * back never left, nor did pieces that turn up after all.
 */
function asItWas(movements: readonly Movement[]): readonly Told[] {
  const told: Told[] = [];
  const arrivals: Told[] = [];
  const taken = new Map<string | null, Told>();
  /** What corrections have taken from the stock, and from which movement. */
  const missing: { readonly from: Told; qty: number }[] = [];
  for (const movement of movements) {
    const { type, qty, casePartId, batchId } = movement;
    const next = { movement, came: qty };
    const taker = casePartId ?? batchId;
    if (type === 'case_use' || type === 'sale') taken.set(taker, next);
    const given = type === 'case_return' || type === 'sale_return' ? taken.get(taker) : undefined;
    if (given) {
      given.came += qty;
      next.came = 0;
    }
    if (type === 'adjustment' && qty < 0) {
      const wrong = wrongArrival(arrivals, movement, movements);
      if (wrong) {
        wrong.came += qty;
        next.came = 0;
      }
      missing.push({ from: wrong ?? next, qty: -qty });
    }
    if (type === 'adjustment' && qty > 0) {
      for (const loss of missing.toReversed()) {
        // Delivered pieces have come, however late they turn up. Others may be new.
        if (loss.from.movement.qty < 0 && !isSoonAfter(loss.from, movement)) continue;
        const found = Math.min(next.came, loss.qty);
        loss.from.came += found;
        loss.qty -= found;
        next.came -= found;
      }
    }
    told.push(next);
    if (next.came > 0) arrivals.push(next);
  }
  return told;
}

/** How long people take to notice that they have typed something wrong. */
const NOTICED = 2 * DAY;

function isSoonAfter(earlier: Told, { occurredAt }: Movement): boolean {
  return occurredAt - earlier.movement.occurredAt < NOTICED;
}

/** The arrival that a movement corrects, if it does. */
function wrongArrival(
  arrivals: readonly Told[],
  correction: Movement,
  all: readonly Movement[],
): Told | undefined {
  const { reason, qty } = correction;
  if (reason === 'damaged' || reason === 'lost') return undefined;
  const recent = arrivals.filter((arrival) => isSoonAfter(arrival, correction));
  const asMany = recent.filter(({ came }) => came === -qty);
  // Otherwise it is the latest that had so many.
  return (
    asMany.findLast(({ movement }) => movement.type === 'adjustment') ??
    strangest(asMany, all) ??
    recent.findLast(({ came }) => came > -qty)
  );
}

/**
 * The delivery whose price is least like the others, also those that came later: the wrong one may have been typed anew only
 * after it was corrected. Of two, it is the first, which was typed anew since.
 */
function strangest(deliveries: readonly Told[], all: readonly Movement[]): Told | undefined {
  const prices = all.flatMap(({ type, unitCost }) => (type === 'purchase' ? (unitCost ?? []) : []));
  const total = sumOf(prices);
  const strangeness = ({ movement }: Told) => Math.abs((movement.unitCost ?? 0) * prices.length - total);
  return deliveries.toSorted((a, b) => strangeness(b) - strangeness(a))[0];
}
