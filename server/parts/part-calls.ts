/*
 * Answers the calls that create a part, change it or give it a barcode. Each one passes its work
 * to a shared function that checks the member's right, runs the work in the member's own shop and
 * reads the part again by the id that the work returns. Selling prices that follow from a margin
 * are calculated here, and stock is set by writing movements, not by writing a number to the part.
 */
import { Hono } from 'hono';
import type { JsonObject } from '#core/data/json.ts';
import { optional, required } from '#core/data/json-fields.ts';
import { isValidId } from '#core/data/new-id.ts';
import { integer, nullable, uuid } from '#core/db/column.ts';
import { sql } from '#core/db/sql.ts';
import { standingMovements } from '#core/db/standing-movements.ts';
import type { PartialRow, Row } from '#core/db/table.ts';
import { parts } from '#core/db/tables/parts.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { MOST_PIECES } from '#core/money/number-limits.ts';
import { fieldRequired, notWholeNumber } from '#core/ui/fields/field-errors.ts';
import { sellPriceFromMargin } from '#features/parts/data/index.ts';
import { type Member, requireRights } from '../accounts/member.ts';
import type { MemberCall, ServerContext } from '../context.ts';
import { jsonBody } from '../http/json-body.ts';
import { invalid, Refusal } from '../http/refusal.ts';
import { requireSeen } from '../http/require-seen.ts';
import { inShop } from '../in-shop.ts';
import { workingBranch } from '../money/workplace.ts';
import { costOf } from '../rules/stock/hidden-costs.ts';
import type { ShopWriter } from '../store/shop-writer.ts';
import { noteChange } from '../sync/note-change.ts';
import { freeSku } from './free-sku.ts';
import { partObject } from './part-object.ts';
import { partValuesIn } from './part-values.ts';
import { stockWillBeReset } from './texts.ts';

type Part = Row<typeof parts>;

/**
 * Changes of the parts catalogue. They need a connection, because two devices could give the same code to two parts.
 */
export function partCalls(context: ServerContext): Hono<MemberCall> {
  // The work returns only an id. The answer is built from the row as it is stored afterwards, so
  // it includes what was calculated on the way.
  async function change(member: Member, work: (shop: ShopWriter) => Promise<string>) {
    requireRights(member, 'parts.manage');
    return inShop(context, member.tenantId, work, async (shop, id) => ({
      data: await partObject(shop, member, id),
    }));
  }

  return new Hono<MemberCall>()
    .post('/parts', async (c) => {
      const member = c.get('member');
      const body = await jsonBody(c);
      return c.json(await change(member, (shop) => createPart(shop, member, body)));
    })
    .patch('/parts/:id', async (c) => {
      const member = c.get('member');
      const body = await jsonBody(c);
      return c.json(
        await change(member, async (shop) => {
          const part = await knownPart(shop, c.req.param('id'));
          const values = await partValuesIn(shop, member, body, part.id);
          // Compared with false, because a request that does not mention trackStock leaves the
          // counting as it is.
          if (part.trackStock && values.trackStock === false) await emptyStock(shop, member, part, body);
          // The changes are laid over the stored part, so a new buying price works with the stored
          // margin: 120 000 with 2500 gives 150 000. The result is spread last below and so wins
          // over a selling price that was sent along.
          const price = priceThatFollows({ ...part, ...values } as Part, values);
          await shop.updateIfChanged(parts, part, { ...values, ...price, updatedBy: member.userId });
          // Also when the price was set to null. It has to follow the update, whose version it
          // notes.
          if (values.buyPrice !== undefined) await keepBuyPrice(shop, part.id);
          return part.id;
        }),
      );
    })
    .post('/parts/:id/barcode', async (c) =>
      c.json(
        await change(c.get('member'), async (shop) => {
          const part = await knownPart(shop, c.req.param('id'));
          // A part that has a barcode keeps it, so repeating the call gives the same code.
          if (!part.barcode) await shop.update(parts, part.id, { barcode: await freeBarcode(shop) });
          return part.id;
        }),
      ),
    );
}

/**
 * The device chooses the id, which makes the call repeatable: if the part exists, even a deleted
 * one, its id is returned and nothing is written.
 */
async function createPart(shop: ShopWriter, member: Member, body: JsonObject): Promise<string> {
  const id = required(body, 'id', 'text');
  if (!isValidId(id)) throw new Refusal(422, 'validation_failed', { detail: 'id: expected a UUID' });
  // Checked here too, because the memory of answered requests ends after a day.
  if (await shop.read(parts, id)) return id;
  // Only a new part must have a name; a change may leave it out, so this is not left to the
  // reading of the values.
  required(body, 'name', 'text');
  const values = await partValuesIn(shop, member, body, id);
  // An unknown cost is null, not 0.
  const costs = { buyPrice: null, marginBp: null, avgCost: null };
  const part = { ...costs, ...values, sku: values.sku ?? (await freeSku(shop)) } as Part;
  const made = { id, createdBy: member.userId, updatedBy: member.userId };
  // The id and the member come last, so that no value from the request can replace them.
  await shop.create(parts, { ...part, ...priceThatFollows(part, values), ...made });
  const qty = optional(body, 'initial_qty', 'number') ?? 0;
  if (!Number.isInteger(qty) || qty > MOST_PIECES) throw invalid({ initial_qty: notWholeNumber });
  // Parts are counted unless the request says otherwise. As this is the first movement, the stock
  // after it equals its quantity.
  if (qty > 0 && values.trackStock !== false) {
    await shop.create(stockMovements, {
      partId: id,
      type: 'initial',
      qty,
      qtyAfter: qty,
      unitCost: values.buyPrice ?? null,
      branchId: await workingBranch(shop, member, body),
      userId: member.userId,
      occurredAt: shop.now,
    });
  }
  return id;
}

/**
 * A deleted part gets the same answer as one that never existed.
 */
async function knownPart(shop: ShopWriter, id: string): Promise<Part> {
  const part = await shop.read(parts, id);
  if (!part || part.deletedAt !== null) throw new Refusal(404, 'not_found');
  return part;
}

/** Keeps an older delivery, which a device sends later, from replacing the new buying price. */
async function keepBuyPrice(shop: ShopWriter, id: string): Promise<void> {
  // Read again, because the caller's copy is from before the update and has the old version.
  const { syncVersion: version } = await knownPart(shop, id);
  await noteChange(shop.tx, { rowId: id, changedAt: shop.now, version, deviceId: null }, ['buy_price']);
}

/** The selling price of a part that is sold at cost plus a margin. Such a part needs a buying price. */
function priceThatFollows({ priceMode, buyPrice, marginBp }: Part, changes: PartialRow<typeof parts>) {
  // Parts with another price mode keep the selling price they have or are given.
  if (priceMode !== 'margin') return {};
  if (buyPrice !== null) return { sellPrice: sellPriceFromMargin(buyPrice, marginBp ?? 0) };
  // A part without a buying price can still be renamed or moved. It is refused only if the change
  // touches one of the three fields that make the price.
  const isPriced = 'priceMode' in changes || 'buyPrice' in changes || 'marginBp' in changes;
  if (isPriced) throw invalid({ buy_price: fieldRequired });
  return {};
}

/**
 * Sets the stock to 0 in every branch when the shop stops counting a part. The member has to confirm that if there are
 * pieces left.
 */
async function emptyStock(shop: ShopWriter, member: Member, part: Part, body: JsonObject) {
  // Only exactly 0 ends here. A negative stock has to be confirmed too, and gets a positive
  // adjustment.
  if (part.qtyCache === 0) return;
  if (body.confirm !== true) throw invalid({ confirm: stockWillBeReset });
  requireSeen(body, { stock: part.qtyCache });
  // Pieces without a branch form a group of their own, with null as the branch. Branches that are
  // already at 0 need no movement.
  const left = await shop.tx.all(
    sql`SELECT branch_id, sum(qty) AS qty FROM ${standingMovements} WHERE part_id = ${part.id}
        GROUP BY branch_id HAVING sum(qty) <> 0`,
    { branchId: nullable(uuid()), qty: integer() },
  );
  const unitCost = await costOf(shop, part.id);
  // Counts down across the branches: with 3 pieces in one and 2 in another, the movements are -3
  // and -2, and the stock after them 2 and then 0.
  let qtyAfter = part.qtyCache;
  for (const { branchId, qty } of left) {
    qtyAfter -= qty;
    await shop.create(stockMovements, {
      partId: part.id,
      type: 'adjustment',
      reason: 'other',
      qty: -qty,
      qtyAfter,
      unitCost,
      branchId,
      userId: member.userId,
      occurredAt: shop.now,
    });
  }
}

/** The next unused barcode. EAN-13 codes that begin with 2 are reserved for shops' own use. */
async function freeBarcode({ tx, tenantId }: ShopWriter): Promise<string> {
  // Takes the ten digits between the leading 20 and the check digit. Deactivated and deleted parts
  // are included, so their codes are not given out again.
  const last = await tx.first(
    sql`SELECT coalesce(max(CAST(substr(barcode, 3, 10) AS INTEGER)), 0) AS number FROM ${parts}
        WHERE tenant_id = ${tenantId} AND length(barcode) = 13 AND barcode GLOB '20*'`,
    { number: integer() },
  );
  const digits = `20${String(last!.number + 1).padStart(10, '0')}`;
  // The digits are weighted 1 and 3 in turn from the left. The first code of a shop starts as
  // 200000000001, with the sum 2 + 3 = 5, so the check digit is 5 and the code 2000000000015.
  const sum = [...digits].reduce((total, digit, index) => total + Number(digit) * (index % 2 ? 3 : 1), 0);
  // The outer remainder turns 10 into 0 when the sum is a multiple of ten; otherwise the code
  // would have 14 digits.
  return digits + ((10 - (sum % 10)) % 10);
}
