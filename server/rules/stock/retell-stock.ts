import { sumOf } from '#core/data/group-by.ts';

/** Pieces of a part that came or went, or what somebody counted. */
export interface StockEvent {
  readonly id: string;
  readonly at: number;
  /** Where it happened. None stands for all branches. */
  readonly branchId: string | null;
  /** Below zero, pieces went. */
  readonly qty: number;
  /**
   * How many there really were then: whatever came before, the books are wrong by what is missing to it. Where nobody found any
   * in a count that began at `since`, what has come since then is there all the same.
   */
  readonly counted?: {
    readonly qty: number;
    readonly isWholeShop: boolean;
    readonly since?: number | undefined;
  };
  /** A count that nobody has validated changes nothing yet. */
  readonly isOpen?: boolean;
}

/**
 * Tells the stock of a part from its beginning: each event in its order, with how many came or went by it and how many there
 * were after. What devices knew when they wrote it down has no part in it, nor has the order in which they were heard.
 *
 *     retellStock([{ …, qty: 5 }, { …, qty: 0, counted: { qty: 4, isWholeShop: true } }]) // …, { qty: -1, qtyAfter: 4 }
 */
export function retellStock<E extends StockEvent>(events: readonly E[]): (E & { qtyAfter: number })[] {
  const branches = new Map<string | null, number>();
  let stock = 0;
  const told: (E & { qtyAfter: number })[] = [];
  for (const event of events.toSorted((a, b) => a.at - b.at || (a.id < b.id ? -1 : 1))) {
    const { branchId, counted, isOpen } = event;
    const here = branches.get(branchId) ?? 0;
    const known = counted?.isWholeShop || branchId === null ? stock : here;
    const found = counted?.since === undefined ? counted?.qty : stillThere(known, cameSince(told, event));
    const qty = found === undefined ? event.qty : found - known;
    if (!isOpen) {
      stock += qty;
      branches.set(branchId, here + qty);
    }
    told.push({ ...event, qty, qtyAfter: stock });
  }
  return told;
}

/** Of the pieces that the books know, those that came while the shelves were counted. What went was the older ones. */
export function stillThere(known: number, came: number): number {
  return Math.max(0, Math.min(known, came));
}

function cameSince(told: readonly StockEvent[], { branchId, counted }: StockEvent): number {
  const isHere = (event: StockEvent) => branchId === null || event.branchId === branchId;
  const later = told.filter((event) => event.at > counted!.since! && isHere(event) && !event.isOpen);
  return sumOf(later, ({ qty }) => Math.max(0, qty));
}
