/** Pieces of a part that came or went, or what somebody counted. */
export interface StockEvent {
  readonly id: string;
  readonly at: number;
  /** Where it happened. None stands for all branches. */
  readonly branchId: string | null;
  /** Below zero, pieces went. */
  readonly qty: number;
  /** How many there really were then: whatever came before, the books are wrong by what is missing to it. */
  readonly counted?: { readonly qty: number; readonly isWholeShop: boolean };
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
  return events
    .toSorted((a, b) => a.at - b.at || (a.id < b.id ? -1 : 1))
    .map((event) => {
      const { branchId, counted, isOpen } = event;
      const here = branches.get(branchId) ?? 0;
      const known = counted?.isWholeShop || branchId === null ? stock : here;
      const qty = counted ? counted.qty - known : event.qty;
      if (!isOpen) {
        stock += qty;
        branches.set(branchId, here + qty);
      }
      return { ...event, qty, qtyAfter: stock };
    });
}
