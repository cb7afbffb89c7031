import { uuid } from '#core/db/column.ts';
import { syncedTableNamed } from '#core/db/schema.ts';
import { sql } from '#core/db/sql.ts';
import { type SyncedTable, sqlName } from '#core/db/table.ts';
import { caseContacts } from '#core/db/tables/case-contacts.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseParts } from '#core/db/tables/case-parts.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { paymentAllocations } from '#core/db/tables/payment-allocations.ts';
import { payments } from '#core/db/tables/payments.ts';
import { saleLines } from '#core/db/tables/sale-lines.ts';
import { sales } from '#core/db/tables/sales.ts';
import { guessedTables } from '#core/sync/guessed-tables.ts';
import { referencesIn, type WireRow } from '#core/sync/wire.ts';
import type { ShopWriter } from '../store/shop-writer.ts';
import type { PushOperation } from './operation.ts';

/**
 * Devices calculate some figures in advance, such as a customer's balance after a payment. If the server comes to
 * another result, its row may not have changed, and the device would keep the wrong figure. So these rows are sent
 * again.
 */
export async function resendGuesses(
  shop: ShopWriter,
  operations: readonly PushOperation[],
  sinceVersion: number,
  { isRefused = false } = {},
): Promise<void> {
  const concerned = new Set<string>();
  const repairs = new Set<string>();
  for (const { entity, entity_id: id, op, changes } of operations) {
    // When a payment is deleted, the device also removes its shares from repairs, and moves surplus money of finished
    // repairs.
    const ofPayment = sql`SELECT case_id FROM ${paymentAllocations} WHERE payment_id = ${id} OR id = ${id}`;
    const movesShares = entity === paymentAllocations.name || (op === 'delete' && entity === payments.name);
    if (entity === cases.name || movesShares) {
      // A refused payment was not stored. Only its share says which repair it was for.
      const ofRepair = sql`case_id IN ${[id, String(changes.case_id)]} OR case_id IN (${ofPayment})`;
      const shares = await shop.find(paymentAllocations, ofRepair);
      for (const share of shares) concerned.add(share.id);
    }
    // A contact can mark a phone number as wrong or right.
    if (entity === caseContacts.name) {
      const numbers = await shop.find(customerPhones, sql`customer_id = ${String(changes.customer_id)}`);
      for (const number of numbers) concerned.add(number.id);
    }
    // Voiding a sale returns its used devices, which the operation does not mention.
    if (entity === sales.name) {
      const lines = await shop.find(saleLines, sql`sale_id = ${id} AND used_device_id IS NOT NULL`);
      for (const { usedDeviceId } of lines) concerned.add(usedDeviceId!);
    }
    const table = syncedTableNamed(entity);
    if (!table) continue;
    const stored = (await shop.read(table, id)) as Readonly<Record<string, unknown>> | undefined;
    if (table === cases) repairs.add(id);
    if (table === caseItems && stored) repairs.add(String(stored.caseId));
    const values = Object.entries(stored ?? {}).map(([field, value]) => [sqlName(field), value]);
    for (const reference of referencesIn(table, changes)) concerned.add(reference);
    for (const reference of referencesIn(table, Object.fromEntries(values) as WireRow))
      concerned.add(reference);
  }
  for (const before of [...shop.moved.values()].flat()) {
    for (const value of Object.values(before)) if (typeof value === 'string') concerned.add(value);
  }
  // The device also guesses what the repair's customer owes.
  for (const { customerId } of await shop.find(cases, sql`id IN ${[...concerned, ...repairs]}`)) {
    concerned.add(customerId);
  }
  // Parts that are planned for a repair are reserved or released as the status of its devices changes.
  const planned = await shop.find(
    caseParts,
    sql`case_id IN ${[...repairs]} AND state IN ('planned', 'reserved')`,
  );
  for (const { partId } of planned) if (partId !== null) concerned.add(partId);
  // The device also calculates the bill of the repair and of its earlier cycles. These guesses are only wrong if the
  // action was refused.
  const ofRepairs: readonly SyncedTable[] = [caseItems, caseCycles];
  for (const table of isRefused ? [...guessedTables, ...ofRepairs] : guessedTables) {
    const by = ofRepairs.includes(table) ? sql`case_id` : sql`id`;
    const unsaid = await shop.tx.all(
      sql`SELECT id FROM ${table} WHERE ${by} IN ${[...concerned]} AND tenant_id = ${shop.tenantId}
            AND sync_version <= ${sinceVersion} AND deleted_at IS NULL`,
      { id: uuid() },
    );
    for (const { id } of unsaid) await shop.resend(table, id);
  }
}
