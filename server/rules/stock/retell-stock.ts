import { sumOf } from '#core/data/group-by.ts';

/** A movement of a part, or the result of a count. */
export interface StockEvent {
  readonly id: string;
  readonly at: number;
  /** Null means all branches. */
  readonly branchId: string | null;
  /** Negative if pieces left the stock. */
  readonly qty: number;
  /**
   * The real quantity at that moment. The difference to the books is corrected. `since` is set if nobody found the part
   * in a count that began then: pieces that arrived after that are still there.
   */
  readonly counted?: {
    readonly qty: number;
    readonly isWholeShop: boolean;
    readonly since?: number | undefined;
  };
  /** The count is not completed yet, so it does not change the stock. */
  readonly isOpen?: boolean;
}

/**
 * Calculates the stock of a part from all of its events, in the order in which they happened: the change by each event,
 * and the stock after it. Neither what the devices believed nor the order in which the events arrived matters.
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

/** How many of the known pieces arrived during the count. Pieces that left are taken from the older ones. */
export function stillThere(known: number, came: number): number {
  return Math.max(0, Math.min(known, came));
}

function cameSince(told: readonly StockEvent[], { branchId, counted }: StockEvent): number {
  const isHere = (event: StockEvent) => branchId === null || event.branchId === branchId;
  const later = told.filter((event) => event.at > counted!.since! && isHere(event) && !event.isOpen);
  return sumOf(later, ({ qty }) => Math.max(0, qty));
}
