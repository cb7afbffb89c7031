/*
 * Creates the catalogue of parts, records the pieces that are taken, and afterwards invents the
 * deliveries that must have covered them. The constructor adds suppliers, categories and parts to
 * the book at once, but take only remembers movements in memory. The deliveries are worked out
 * backwards from that record, so deliver has to run once, after the last piece is taken. It then
 * writes the movements of each part and one expense for each supplier and delivery time.
 */
import { groupBy } from '#core/data/group-by.ts';
import { expenses } from '#core/db/tables/expenses.ts';
import { partCategories } from '#core/db/tables/part-categories.ts';
import { parts } from '#core/db/tables/parts.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { suppliers } from '#core/db/tables/suppliers.ts';
import {
  accessories,
  type DeviceModel,
  deviceModels,
  modelParts,
  type PartKey,
  suppliers as sampleSuppliers,
} from './catalogue.ts';
import type { OpeningHours } from './opening-hours.ts';
import type { YearBook } from './year-book.ts';

export interface Part {
  readonly id: string;
  readonly name: string;
  readonly sku: string;
  /**
   * A hundred times the catalogue's unit, like sellPrice.
   */
  readonly buyPrice: number;
  readonly sellPrice: number;
  readonly supplierId: string;
  /** How often it is sold, relative to other products. */
  readonly weight: number;
}

interface Movement {
  readonly type: 'case_use' | 'sale' | 'purchase' | 'initial';
  /**
   * Negative for pieces taken, positive for pieces delivered.
   */
  readonly qty: number;
  readonly at: number;
  readonly branchId: string;
  readonly caseId?: string;
  readonly casePartId?: string;
  readonly documentRef?: string;
  /** The sale that took the pieces, so that they can be returned if it is voided. */
  readonly batchId?: string;
}

/** A part with fewer pieces than this is ordered again. */
const FEW = 2;

/** The stock, what is taken from it, and the deliveries that fill it up. */
export class StockRoom {
  readonly accessories: readonly Part[];
  readonly #book: YearBook;
  readonly #parts = new Map<string, Part>();
  /**
   * Keyed by the object itself, so take needs the very Part that partFor or accessories gave out.
   * A copy would start a separate list that deliver does not look up.
   */
  readonly #taken = new Map<Part, Movement[]>();

  constructor(book: YearBook, since: number) {
    this.#book = book;
    const supplierIds = sampleSuppliers.map((supplier) => book.add(suppliers, since, supplier));
    const categoryOf = (name: string, sortOrder: number) =>
      book.add(partCategories, since, { name, sortOrder });
    for (const [index, [key, { name, sku, share, least }]] of Object.entries(modelParts).entries()) {
      const partCategoryId = categoryOf(name, index);
      for (const [place, device] of deviceModels.entries()) {
        // Consoles get no parts of their own, so partFor has no entry for them.
        if (device.category === 'console') continue;
        // Rounded to whole hundreds, and never below the rounded least. A screen of 12,345 with a
        // share of 0.5 gives 6,172.5, so 6,200, which is stored as a sellPrice of 620,000 and a
        // buyPrice of 372,000.
        const price = Math.round(Math.max(least, device.screen * share) / 100) * 100;
        // Laptop parts come from the third supplier, and the others alternate between the first
        // two by their place in the list, so the sample needs at least three suppliers.
        const part = this.#add(since, {
          name: `${name} ${device.model}`,
          sku: `${sku}-${String(place + 1).padStart(2, '0')}`,
          supplierId: supplierIds[device.category === 'laptop' ? 2 : place % 2]!,
          weight: 0,
          buyPrice: Math.round(price * 0.6) * 100,
          sellPrice: price * 100,
          partCategoryId,
          compatibleModels: JSON.stringify([{ brand: device.brand, model: device.model }]),
        });
        this.#parts.set(key + device.model, part);
      }
    }
    const onCounter = categoryOf('Accessoires', 9);
    this.accessories = accessories.map(({ price, cost, ...accessory }) =>
      this.#add(since, {
        ...accessory,
        supplierId: supplierIds[1]!,
        buyPrice: cost * 100,
        sellPrice: price * 100,
        partCategoryId: onCounter,
        compatibleModels: '[]',
      }),
    );
  }

  partFor({ model }: DeviceModel, key: PartKey): Part {
    return this.#parts.get(key + model)!;
  }

  take(part: Part, movement: Omit<Movement, 'qty'>): void {
    const taken = this.#taken.get(part);
    const piece = { ...movement, qty: -1 };
    if (taken) taken.push(piece);
    else this.#taken.set(part, [piece]);
  }

  /** Weekly deliveries of what will be needed. */
  deliver(hours: OpeningHours): void {
    const { now } = this.#book;
    const deliveries = hours.until(now).filter((at, day) => day % 6 === 0 && at <= now);
    // Gathers the parts of all branches under one delivery time and supplier, so a delivery to two
    // branches becomes a single expense.
    const bills = new Map<string, { at: number; supplierId: string; amount: number }>();
    for (const part of [...this.#parts.values(), ...this.accessories]) {
      const taken = groupBy(this.#taken.get(part) ?? [], ({ branchId }) => branchId);
      const movements = this.#book.shop.branches.flatMap(({ id: branchId }) => {
        const own = taken.get(branchId) ?? [];
        return [...own, ...this.#deliveriesOf(own, deliveries, branchId)];
      });
      this.#write(part, movements);
      for (const { type, at, qty } of movements) {
        // The initial stock is left out, so it appears as a movement but causes no expense.
        if (type !== 'purchase') continue;
        const key = `${at} ${part.supplierId}`;
        const bill = bills.get(key) ?? { at, supplierId: part.supplierId, amount: 0 };
        bill.amount += qty * part.buyPrice;
        bills.set(key, bill);
      }
    }
    const { staff, branches } = this.#book.shop;
    for (const { at, ...bill } of bills.values()) {
      const paid = { category: 'parts_purchase', currency: 'DZD', method: 'bank_transfer' } as const;
      const reference = `BL-${at.toString(36).slice(-6).toUpperCase()}`;
      const by = { userId: staff.owner, branchId: branches[0]!.id };
      this.#book.add(expenses, at, { ...paid, ...bill, ...by, spentAt: at, reference });
    }
  }

  #add(
    since: number,
    { weight, ...values }: Omit<Part, 'id'> & { partCategoryId: string; compatibleModels: string },
  ): Part {
    // The weight stays out of the row and is only handed back with the part.
    const id = this.#book.add(parts, since, { ...values, alertThreshold: this.#book.random.pick([2, 3, 4]) });
    return { id, weight, ...values };
  }

  #deliveriesOf(taken: readonly Movement[], deliveries: readonly number[], branchId: string): Movement[] {
    const { random } = this.#book;
    let stock = 0;
    // Some parts were not ordered lately, so that some run low.
    const isForgotten = random.chance(0.15);
    return deliveries.flatMap((at, index) => {
      const next = deliveries[index + 1] ?? Number.MAX_SAFE_INTEGER;
      // Counts the pieces that leave before the next delivery. The last delivery has no next one
      // and covers everything after it.
      const needed = taken.filter((movement) => movement.at >= at && movement.at < next).length;
      // A forgotten part gets no reserve in the last three deliveries, just enough for what is
      // known to be taken.
      const reserve = isForgotten && index > deliveries.length - 4 ? 0 : FEW + random.below(4);
      // A delivery comes only when the stock would fall below the smaller of FEW and the reserve.
      // With 3 in stock, 4 needed and a reserve of 3, 3 < 6 holds, so 4 arrive and 3 remain. With
      // 5 in stock, 2 needed and a reserve of 4, nothing arrives and 3 remain.
      const isShort = stock < needed + Math.min(reserve, FEW);
      const qty = isShort ? needed + reserve - stock : 0;
      stock += qty - needed;
      const type = index === 0 ? ('initial' as const) : ('purchase' as const);
      return qty > 0 ? [{ type, qty, at, branchId }] : [];
    });
  }

  #write(part: Part, movements: Movement[]): void {
    let qtyAfter = 0;
    // The movements arrive branch by branch, with deliveries after the pieces taken, so they must
    // be sorted by time before qtyAfter can be summed. The sum runs over the branches together.
    for (const { at, qty, ...movement } of movements.sort((a, b) => a.at - b.at)) {
      qtyAfter += qty;
      const isBought = movement.type === 'purchase' || movement.type === 'initial';
      this.#book.add(stockMovements, at, {
        ...movement,
        qty,
        qtyAfter,
        partId: part.id,
        occurredAt: at,
        unitCost: part.buyPrice,
        supplierId: isBought ? part.supplierId : null,
        userId: this.#book.shop.staff.cashier,
      });
    }
  }
}
