/*
 * Serves the call that takes parts out of stock for a return to a supplier. Inside the shop,
 * checkedReturn validates the whole request, then takeOut writes one stock movement per line
 * unless the batch is already known. The supplier and lines that were checked pass on to a second
 * callback, which builds the answer from them, so a repeated request is answered like the first
 * one.
 */
import { Hono } from 'hono';
import type { JsonObject } from '#core/data/json.ts';
import { asObject, optional, required } from '#core/data/json-fields.ts';
import { trimToNull } from '#core/data/trim-to-null.ts';
import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { parts } from '#core/db/tables/parts.ts';
import { stockMovements } from '#core/db/tables/stock-movements.ts';
import { suppliers } from '#core/db/tables/suppliers.ts';
import type { Text } from '#core/l10n/text.ts';
import { readTenantSettings } from '#core/shop/tenant-settings.ts';
import { fieldRequired } from '#core/ui/fields/field-errors.ts';
import { costMethodSetting, notStocked, unitCostOf } from '#features/parts/data/index.ts';
import { type Member, requireRights } from '../accounts/member.ts';
import type { MemberCall, ServerContext } from '../context.ts';
import { jsonBody } from '../http/json-body.ts';
import { invalid } from '../http/refusal.ts';
import { inShop } from '../in-shop.ts';
import { workingBranch } from '../money/workplace.ts';
import type { ShopWriter } from '../store/shop-writer.ts';
import { partObject } from './part-object.ts';
import { unknownSupplier } from './texts.ts';

/** Returns parts to their supplier: all of them or none. */
export function supplierReturnCall(context: ServerContext): Hono<MemberCall> {
  return new Hono<MemberCall>().post('/stock/supplier-returns', async (c) => {
    const member = c.get('member');
    const body = await jsonBody(c);
    requireRights(member, 'parts.manage', 'stock.adjust');
    const takeOutOnce = async (shop: ShopWriter) => {
      const checked = await checkedReturn(shop, body);
      // Checked here too, because the memory of answered requests ends after a day.
      const batchId = required(body, 'batch_id', 'text');
      // One movement with this batch_id marks the whole batch as done. A second request under the
      // same id moves nothing, even if its lines differ, so a new return needs a new id.
      const known = await shop.find(stockMovements, sql`batch_id = ${batchId}`);
      if (known.length === 0) await takeOut(shop, member, body, checked.lines);
      return checked;
    };
    const answer = await inShop(context, member.tenantId, takeOutOnce, async (shop, { supplier, lines }) => ({
      parts: await Promise.all(lines.map(({ partId }) => partObject(shop, member, partId))),
      supplier: { name: supplier.name },
    }));
    return c.json(answer);
  });
}

/**
 * A line as the client sends it, with a positive count of pieces. takeOut turns the sign round for
 * the movement.
 */
interface ReturnedPart {
  readonly partId: string;
  readonly qty: number;
}

async function checkedReturn(
  shop: ShopWriter,
  body: JsonObject,
): Promise<{ supplier: Row<typeof suppliers>; lines: ReturnedPart[] }> {
  const [supplier] = await shop.find(suppliers, sql`id = ${required(body, 'supplier_id', 'text')}`);
  const lines = required(body, 'lines', 'list').map((value) => {
    const line = asObject(value);
    return { partId: required(line, 'part_id', 'text'), qty: required(line, 'qty', 'number') };
  });
  // One query serves all lines. A part that does not track stock is missing from the result just
  // like an unknown id, and both count as wrong lines.
  const stocked = await shop.find(parts, sql`id IN ${lines.map(({ partId }) => partId)} AND track_stock`);
  const isWrong = ({ partId, qty }: ReturnedPart) =>
    !Number.isInteger(qty) || qty < 1 || !stocked.some(({ id }) => id === partId);
  // Problems are gathered before anything is thrown, so one refusal can name several fields. Lines
  // are keyed by position from 0: with quantities 2 and 0 for stocked parts, only `lines.1` is
  // reported.
  const problems: Record<string, Text> = {
    ...(!supplier && { supplier_id: unknownSupplier }),
    ...(!required(body, 'reference', 'text').trim() && { reference: fieldRequired }),
    ...(lines.length === 0 && { lines: fieldRequired }),
    ...Object.fromEntries(
      lines.flatMap((line, index) => (isWrong(line) ? [[`lines.${index}`, notStocked]] : [])),
    ),
  };
  // A missing supplier has put a key into problems already. Testing it again lets TypeScript treat
  // supplier as present in the return.
  if (!supplier || Object.keys(problems).length > 0) throw invalid(problems);
  return { supplier, lines };
}

async function takeOut(
  shop: ShopWriter,
  member: Member,
  body: JsonObject,
  lines: readonly ReturnedPart[],
): Promise<void> {
  const costMethod = costMethodSetting.of(await readTenantSettings(shop.tx, shop.tenantId));
  // Shared by all movements of the return, so they carry the same batch id, reference and time.
  const batch = {
    type: 'supplier_return',
    batchId: required(body, 'batch_id', 'text'),
    supplierId: required(body, 'supplier_id', 'text'),
    documentRef: required(body, 'reference', 'text').trim(),
    note: trimToNull(optional(body, 'note', 'text')),
    branchId: await workingBranch(shop, member, body),
    userId: member.userId,
    occurredAt: shop.now,
  } as const;
  for (const { partId, qty } of lines) {
    // The assertion holds because checkedReturn found each of these ids in the same shop.
    const part = (await shop.read(parts, partId))!;
    // Stock may fall below zero here: 3 in stock and 5 returned gives a qtyAfter of -2 with
    // wentNegative set, and no refusal.
    const qtyAfter = part.qtyCache - qty;
    const moved = { partId, qty: -qty, qtyAfter, wentNegative: qtyAfter < 0 };
    await shop.create(stockMovements, { ...batch, ...moved, unitCost: unitCostOf(part, costMethod) });
  }
}
