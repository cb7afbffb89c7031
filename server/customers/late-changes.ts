import { uuid } from '#core/db/column.ts';
import { syncedTableNamed } from '#core/db/schema.ts';
import { sql } from '#core/db/sql.ts';
import { pick, type SyncedTable, sqlName } from '#core/db/table.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { customers } from '#core/db/tables/customers.ts';
import { decodeValue, encodeValue, type Json, referencesIn, type WireRow } from '#core/sync/wire.ts';
import { columnTimes } from '../store/server-tables.ts';
import type { ShopWriter } from '../store/shop-writer.ts';
import type { PushOperation } from '../sync/operation.ts';
import type { Customer } from './customer-columns.ts';
import { both, unitedFields } from './merge-fields.ts';
import { personalData } from './personal-data.ts';

/**
 * Adapts a change that a device made before it heard that a customer was merged or anonymised. What was done for a
 * merged customer goes to the one who stayed, and an anonymised customer gets no personal data back. The row of the
 * merged customer is sent to the devices again, as some may not have it.
 */
export async function adaptLateChange(shop: ShopWriter, operation: PushOperation): Promise<PushOperation> {
  const table = syncedTableNamed(operation.entity);
  if (!table) return operation;
  if (table === customerPhones && operation.op === 'update' && (await isGone(shop, operation.entity_id))) {
    await shop.resend(customerPhones, operation.entity_id);
    return { ...operation, op: 'delete', changes: {} };
  }
  const named = [
    ...referencesIn(table, operation.changes),
    ...(table === customers ? [operation.entity_id] : []),
  ];
  if (named.length === 0) return operation;
  const gone = await shop.tx.all(
    sql`SELECT id, merged_into_id, anonymized_at IS NOT NULL AS forgotten FROM ${customers}
        WHERE id IN ${named} AND tenant_id = ${shop.tenantId} AND (merged_into_id IS NOT NULL OR anonymized_at IS NOT NULL)`,
    { id: uuid(), mergedIntoId: customers.columns.mergedIntoId, forgotten: customers.columns.isVip },
  );
  let current = operation;
  for (const { id, mergedIntoId, forgotten } of gone) {
    if (mergedIntoId !== null) current = await moved(shop, table, current, id, mergedIntoId);
    else if (forgotten) current = { ...current, changes: withoutPerson(table, current.changes) };
  }
  // The customer who stayed may have been merged or anonymised as well.
  if (gone.some(({ mergedIntoId }) => mergedIntoId !== null)) return adaptLateChange(shop, current);
  return table === customers && !current.isAddition ? withMergedNotes(shop, current) : current;
}

/** Keeps the notes that a merge has brought a customer when a device that has not heard of it writes others. */
async function withMergedNotes(shop: ShopWriter, operation: PushOperation): Promise<PushOperation> {
  const { entity_id: id, base_version: knownVersion, changes } = operation;
  if (changes.notes === undefined) return operation;
  const isUnheard = sql`column_name = 'merged_into_id' AND version > ${knownVersion ?? 0}`;
  const merged = await shop.tx.all(
    sql`SELECT notes FROM ${customers}
        WHERE merged_into_id = ${id} AND tenant_id = ${shop.tenantId}
          AND id IN (SELECT row_id FROM ${columnTimes} WHERE ${isUnheard})`,
    pick(customers, 'notes'),
  );
  const notes = merged.reduce(
    (known, twin) => both(known, twin.notes, '\n\n'),
    changes.notes as string | null,
  );
  return { ...operation, changes: { ...changes, notes } };
}

async function moved(
  shop: ShopWriter,
  table: SyncedTable,
  operation: PushOperation,
  from: string,
  to: string,
): Promise<PushOperation> {
  if (table === customers && operation.entity_id === from) {
    await shop.resend(customers, from);
    const target = await shop.read(customers, to);
    const source = await shop.read(customers, from);
    const isDeletion = operation.op === 'delete';
    return {
      ...operation,
      entity_id: to,
      isAddition: true,
      ...(isDeletion && { op: 'update' }),
      changes: target && source && !isDeletion ? added(target, source, operation.changes) : {},
    };
  }
  const entries = Object.entries(operation.changes).map(([name, value]) => [
    name,
    value === from ? to : value,
  ]);
  // The customer who stayed already has a primary number.
  const changes = { ...Object.fromEntries(entries), ...(table === customerPhones && { is_primary: false }) };
  return { ...operation, changes };
}

/** A correction of the merged record only fills gaps in the one that stayed, as the merge did. It replaces nothing. */
function added(target: Customer, source: Customer, changes: WireRow): WireRow {
  const changed = Object.entries(customers.columns).flatMap(([field, column]) => {
    const name = sqlName(field, column);
    const value = changes[name];
    return value === undefined ? [] : [{ field: field as keyof Customer, column, name, value }];
  });
  const late = changed.map(({ field, column, name, value }) => [field, decodeValue(name, column, value)]);
  const united: Partial<Customer> = unitedFields(target, { ...source, ...Object.fromEntries(late) });
  return Object.fromEntries(
    changed.flatMap(({ field, column, name, value }): [string, Json][] => {
      const both = united[field];
      if (both !== undefined) return [[name, encodeValue(column, both)]];
      if (target[field] !== null && target[field] !== '') return [];
      return field === 'companyName' && value
        ? [
            [name, value],
            ['type', 'business'],
          ]
        : [[name, value]];
    }),
  );
}

function withoutPerson(table: SyncedTable, changes: WireRow): WireRow {
  const blanks = personalData.get(table) ?? {};
  const named = Object.entries(blanks).map(
    ([field, blank]) => [sqlName(field, table.columns[field]), blank] as const,
  );
  return { ...changes, ...Object.fromEntries(named.filter(([name]) => name in changes)) };
}

/**
 * Whether a phone number was corrected or removed in the meantime, or was dropped when its customer was merged or
 * anonymised.
 */
async function isGone(shop: ShopWriter, phoneId: string): Promise<boolean> {
  const phone = await shop.read(customerPhones, phoneId);
  return phone !== undefined && phone.deletedAt !== null;
}
