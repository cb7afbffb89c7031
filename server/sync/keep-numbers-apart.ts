import { sql } from '#core/db/sql.ts';
import type { SyncedTable } from '#core/db/table.ts';
import type { Member } from '../accounts/member.ts';
import { nextNumber } from '../rules/document-numbers.ts';
import type { ShopWriter } from '../store/shop-writer.ts';
import { numberingOf } from './numbered-tables.ts';
import type { PushOperation } from './operation.ts';

interface Numbered {
  readonly operation: PushOperation;
  /** The columns whose values were replaced. The device hears of them in the answer. */
  readonly replaced: readonly string[];
}

/**
 * Gives a new document the next free number if another one has its number already. That can happen after a device has lost its
 * data.
 */
export async function keepNumbersApart(
  shop: ShopWriter,
  member: Member,
  table: SyncedTable,
  operation: PushOperation,
): Promise<Numbered> {
  const numbering = operation.op === 'create' && numberingOf(table);
  if (!numbering) return { operation, replaced: [] };
  const { sequence, field, column } = numbering;
  const number = String(operation.changes[field]);
  const twin = await shop.tx.first(
    sql`SELECT id FROM ${table} WHERE ${column} = ${number} AND tenant_id = ${shop.tenantId}`,
    {},
  );
  if (!twin) return { operation, replaced: [] };
  const free = await nextNumber(shop, member, sequence);
  return { operation: { ...operation, changes: { ...operation.changes, [field]: free } }, replaced: [field] };
}
