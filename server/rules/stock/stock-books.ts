import { groupBy } from '#core/data/group-by.ts';
import { boolean, integer, uuid } from '#core/db/column.ts';
import { notDeleted } from '#core/db/conditions.ts';
import { columnsOf, sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { inventoryCountLines } from '#core/db/tables/inventory-count-lines.ts';
import { inventoryCounts } from '#core/db/tables/inventory-counts.ts';
import type { parts } from '#core/db/tables/parts.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { readTenantSettings } from '#core/shop/tenant-settings.ts';
import {
  costMethodSetting,
  ofSameCount,
  readBeginnings,
  runsShort,
  unitCostOf,
} from '#features/parts/data/index.ts';
import { importedQuantities, operations } from '../../store/server-tables.ts';
import type { ShopWriter } from '../../store/shop-writer.ts';
import { retellStock, type StockEvent } from './retell-stock.ts';

type Part = Row<typeof parts>;
type Movement = Row<typeof stockMovements>;

/** An entry for a part in a count, or in another count that ran at the same time. */
interface Counted {
  readonly line: Row<typeof inventoryCountLines>;
  readonly count: Row<typeof inventoryCounts>;
}

interface BookedEvent extends StockEvent {
  /** Undefined if the count has not corrected the stock yet. */
  readonly movement?: Movement | undefined;
  /** The count's lines for this part. */
  readonly found?: readonly Counted[];
}

/**
 * Brings the movements of parts into agreement with their order in time: the stock after each movement, and the
 * correction by each count. Pieces that were taken before a count but reported later are not missing twice, and two
 * counts at the same time correct a difference once. Returns each part's movements in order.
 */
export async function keepBooks(
  shop: ShopWriter,
  parts: readonly Part[],
): Promise<ReadonlyMap<string, readonly Movement[]>> {
  const ids = parts.map(({ id }) => id);
  const movements = groupBy(await shop.find(stockMovements, sql`part_id IN ${ids}`), ({ partId }) => partId);
  const counted = groupBy(await readCounted(shop, ids), ({ line }) => line.partId);
  const newQuantities = await readNewQuantities(shop, ids);
  const countIds = [...movements.values()].flat().flatMap(({ inventoryCountId: id }) => id ?? []);
  const beginnings = await readBeginnings(shop.tx, [...new Set(countIds)]);
  const books = new Map<string, readonly Movement[]>();
  for (const part of parts) {
    const own = {
      movements: movements.get(part.id) ?? [],
      counted: counted.get(part.id) ?? [],
      newQuantities,
      beginnings,
    };
    const events = eventsOf(part, own);
    books.set(part.id, await write(shop, part, retellStock(events)));
  }
  return books;
}

function readCounted(shop: ShopWriter, partIds: readonly string[]): Promise<Counted[]> {
  return shop.tx.all(
    sql`SELECT ${columnsOf(inventoryCountLines, 'line')}, ${columnsOf(inventoryCounts, 'count')}
        FROM ${inventoryCountLines} line JOIN ${inventoryCounts} other ON other.id = line.inventory_count_id
        JOIN ${inventoryCounts} count ON ${ofSameCount('count', 'other')}
        WHERE line.part_id IN ${partIds} AND ${notDeleted('line')} AND count.status <> 'cancelled'
        ORDER BY line.id`,
    { line: inventoryCountLines, count: inventoryCounts },
  );
}

interface NewQuantity {
  readonly qty: number;
  readonly isWholeShop: boolean;
}

/**
 * Corrections where somebody typed a new quantity for the part, or imported one: that quantity, by the movement's id. It is
 * that of their branch. Older versions of the app sent that of the whole shop, as `counted`.
 */
async function readNewQuantities(
  shop: ShopWriter,
  partIds: readonly string[],
): Promise<ReadonlyMap<string, NewQuantity>> {
  const entered = await shop.tx.all(
    sql`SELECT movement.id, operation -> 'meta' ->> 'counted_here' IS NULL AS is_whole_shop,
          coalesce(operation -> 'meta' ->> 'counted_here', operation -> 'meta' ->> 'counted') AS counted
        FROM ${stockMovements} movement JOIN ${operations} ON operation ->> 'entity_id' = +movement.id
        WHERE movement.part_id IN ${partIds} AND movement.type = 'adjustment'
          AND ${operations}.status = 'applied' AND counted IS NOT NULL
        UNION ALL SELECT movement.id, 0, imported.qty FROM ${stockMovements} movement
        JOIN ${importedQuantities} imported ON imported.movement_id = movement.id WHERE movement.part_id IN ${partIds}`,
    { id: uuid(), counted: integer(), isWholeShop: boolean() },
  );
  return new Map(entered.map(({ id, counted: qty, isWholeShop }) => [id, { qty, isWholeShop }]));
}

interface Known {
  readonly movements: readonly Movement[];
  readonly counted: readonly Counted[];
  readonly newQuantities: ReadonlyMap<string, NewQuantity>;
  readonly beginnings: ReadonlyMap<string, number>;
}

function eventsOf(part: Part, known: Known): BookedEvent[] {
  const { movements, counted } = known;
  const own = counted.filter(({ line, count }) => line.inventoryCountId === count.id);
  const found = groupBy(own, ({ count }) => count.id);
  const isFound = ({ inventoryCountId: countId }: Movement) => countId !== null && found.has(countId);
  const corrections = groupBy(movements.filter(isFound), ({ inventoryCountId }) => inventoryCountId);
  const foundByAny = new Set(counted.map(({ count }) => count.id));
  return [
    ...movements
      .filter((movement) => !isFound(movement))
      .map((movement) => eventOf(movement, known, foundByAny))
      .map(onceTakenBack()),
    ...[...found].flatMap(([countId, lines]) => findingOf(part, lines, corrections.get(countId))),
  ];
}

function eventOf(
  movement: Movement,
  { newQuantities, beginnings }: Known,
  foundByAny: ReadonlySet<string>,
): BookedEvent {
  const { id, occurredAt: at, branchId, qty, inventoryCountId: countId } = movement;
  const event = { id, at, branchId, qty, movement };
  const newQuantity = newQuantities.get(id);
  if (newQuantity) return { ...event, counted: newQuantity };
  if (countId === null) return event;
  // The count set the part to 0 because nobody had found it. An entry that says otherwise has arrived since.
  if (foundByAny.has(countId)) return { ...event, qty: 0 };
  return { ...event, counted: { qty: 0, isWholeShop: false, since: beginnings.get(countId) } };
}

/** Two members may take back the same delivery before they hear of each other. Its pieces leave once. */
function onceTakenBack(): (event: BookedEvent) => BookedEvent {
  const takenBack = new Set<string>();
  return (event) => {
    const { type, batchId } = event.movement!;
    if (type !== 'adjustment' || batchId === null) return event;
    const isAgain = takenBack.has(batchId);
    takenBack.add(batchId);
    return isAgain ? { ...event, qty: 0 } : event;
  };
}

/** The result of a count for one part, with the movement that corrects the stock. */
function findingOf(
  { trackStock }: Part,
  found: readonly Counted[],
  corrections: readonly (Movement | undefined)[] = [undefined],
): BookedEvent[] {
  const { line, count } = found[0]!;
  return corrections.map((movement, index) => ({
    id: movement?.id ?? line.id,
    at: line.countedAt,
    branchId: count.branchId,
    qty: 0,
    counted: { qty: line.countedQty, isWholeShop: false },
    isOpen: count.status === 'in_progress' || (!movement && !trackStock),
    movement,
    found: index === 0 ? found : [],
  }));
}

async function write(
  shop: ShopWriter,
  part: Part,
  events: readonly (BookedEvent & { readonly qtyAfter: number })[],
): Promise<Movement[]> {
  const booked: Movement[] = [];
  for (const { movement, found = [], isOpen, at: occurredAt, qty, qtyAfter } of events) {
    for (const { line } of found) {
      const compared = { expectedQty: line.countedQty - qty, difference: qty };
      await shop.updateIfChanged(inventoryCountLines, line, compared);
    }
    const [counted] = found;
    if (movement) {
      const changes = { occurredAt, qty, qtyAfter, wentNegative: runsShort({ ...movement, qty }, qtyAfter) };
      await shop.updateIfChanged(stockMovements, movement, changes);
      booked.push({ ...movement, ...changes });
    } else if (counted && !isOpen && qty !== 0) {
      booked.push(await correctStock(shop, part, counted.count, { qty, occurredAt }));
    }
  }
  return booked;
}

/** Writes the movement that corrects the stock after a count. `keepBooks` calculates the stock after it. */
export async function correctStock(
  shop: ShopWriter,
  part: Part,
  { id: inventoryCountId, branchId, completedBy: userId }: Row<typeof inventoryCounts>,
  correction: Pick<Movement, 'qty' | 'occurredAt'>,
): Promise<Movement> {
  const costMethod = costMethodSetting.of(await readTenantSettings(shop.tx, shop.tenantId));
  const id = await shop.create(stockMovements, {
    ...correction,
    type: 'adjustment',
    reason: 'count_correction',
    partId: part.id,
    unitCost: unitCostOf(part, costMethod),
    inventoryCountId,
    branchId,
    userId,
  });
  return (await shop.read(stockMovements, id))!;
}
