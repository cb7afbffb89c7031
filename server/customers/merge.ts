import { reachedOutcomes } from '#core/codes/contacts.ts';
import type { JsonObject } from '#core/data/json.ts';
import { readTexts } from '#core/data/json.ts';
import { normaliseSearchName } from '#core/data/search-name.ts';
import { syncedTables } from '#core/db/schema.ts';
import { sql } from '#core/db/sql.ts';
import { type PartialRow, type Row, type SyncedTable, sqlName } from '#core/db/table.ts';
import { caseContacts } from '#core/db/tables/case-contacts.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { customers } from '#core/db/tables/customers.ts';
import { messages } from '#core/db/tables/messages.ts';
import { payments } from '#core/db/tables/payments.ts';
import { readVisitBill } from '#core/money/visit-bill.ts';
import { readNumberToCall } from '#core/shop/number-to-call.ts';
import { isWaitingReminder } from '#features/messages/data/index.ts';
import { Refusal } from '../http/refusal.ts';
import { caseTotals } from '../rules/cases/case-totals.ts';
import type { ShopWriter } from '../store/shop-writer.ts';
import { noteChange } from '../sync/note-change.ts';
import type { Customer } from './customer-columns.ts';
import { chosenFields, mergeFields, unitedFields, usualChoice, warningsFor } from './merge-fields.ts';

/** Shows what merging two records of the same person would give. */
export async function previewMerge(
  shop: ShopWriter,
  target: Customer,
  source: Customer,
): Promise<JsonObject> {
  refuseSame(target, source);
  const own = sql`customer_id = ${source.id}`;
  return {
    target: await described(shop, target),
    source: await described(shop, source),
    fields: mergeFields.map((field) => ({
      field: sqlName(field),
      target: target[field],
      source: source[field],
      choice: usualChoice(field, target, source),
    })),
    counts: {
      cases: (await shop.find(cases, own)).length,
      payments: (await shop.find(payments, own)).length,
    },
    warnings: warningsFor(target, source),
    result: { tags: readTexts(unitedFields(target, source).tags) },
  };
}

/**
 * Merges the customer `source` into `target`. Everything that belongs to the source goes to the target. The source's
 * row stays and points to the target, for changes that other devices still send.
 */
export async function mergeCustomers(
  shop: ShopWriter,
  target: Customer,
  source: Customer,
  { choices, userId }: { readonly choices: unknown; readonly userId: string },
): Promise<void> {
  refuseSame(target, source);
  const chosen = chosenFields(source, choices);
  const fields = { ...unitedFields(target, source), ...chosen };
  await keepInvoices(shop, source);
  if ('name' in chosen || 'nif' in chosen) await keepInvoices(shop, target);
  await unitePhones(shop, target.id, source.id);
  await renewReminders(shop, [target.id, source.id]);
  for (const table of syncedTables.filter(({ columns }) => 'customerId' in columns)) {
    for (const { id } of await rowsOf(shop, table, source.id)) {
      await shop.update(table, id, { customerId: target.id } as PartialRow<SyncedTable>);
    }
  }
  const [primary] = await shop.find(customerPhones, sql`customer_id = ${target.id} AND is_primary`);
  const name = fields.name ?? target.name;
  const version = await shop.update(customers, target.id, {
    ...fields,
    searchName: normaliseSearchName(name),
    primaryPhone: primary?.phone ?? target.primaryPhone,
  });
  // Notes when the merge set these values, so that an older change from another device does not replace them. Notes that
  // such a change brings are kept as well (`adaptLateChange`).
  const change = { rowId: target.id, changedAt: shop.now, version, deviceId: null };
  const { notes: _, ...others } = fields;
  const changed = Object.entries(others).filter(
    ([field, value]) => value !== target[field as keyof Customer],
  );
  const columns = changed.flatMap(([field]) => (field === 'name' ? ['name', 'search_name'] : sqlName(field)));
  await noteChange(shop.tx, change, columns);
  await noteChange(shop.tx, { ...change, rowId: source.id }, ['merged_into_id']);
  const merged = { mergedIntoId: target.id, mergedAt: shop.now, mergedBy: userId };
  await shop.update(customers, source.id, { ...merged, deletedAt: shop.now });
}

/** An invoice still names whom it was issued to. */
async function keepInvoices(shop: ShopWriter, { id, name, nif }: Customer): Promise<void> {
  const primaryPhone = await readNumberToCall(shop.tx, id);
  const invoiced = await shop.find(cases, sql`customer_id = ${id} AND invoice_number IS NOT NULL`);
  const ids = invoiced.map((repair) => repair.id);
  // An older visit gets its bill only now.
  await caseTotals.bringUpToDate(shop, ids);
  for (const visit of await shop.find(caseCycles, sql`case_id IN ${ids} AND closed_at IS NOT NULL`)) {
    const bill = readVisitBill(visit.bill);
    if (!bill || bill.invoicedTo) continue;
    const invoicedTo = { name, primaryPhone, nif };
    await shop.update(caseCycles, visit.id, { bill: JSON.stringify({ ...bill, invoicedTo }) });
  }
}

/**
 * Moves the phone numbers. A number that both customers have is kept once, and the target's primary number stays
 * primary.
 */
async function unitePhones(shop: ShopWriter, targetId: string, sourceId: string): Promise<void> {
  const known = await shop.find(customerPhones, sql`customer_id = ${targetId}`);
  for (const phone of await shop.find(customerPhones, sql`customer_id = ${sourceId}`)) {
    const same = known.find((other) => other.phone === phone.phone);
    if (same) {
      await shop.updateIfChanged(customerPhones, same, {
        flaggedWrongNumberAt: await wrongSince(shop, [same, phone]),
      });
      await shop.delete(customerPhones, phone.id);
    } else if (phone.isPrimary && known.length > 0)
      await shop.update(customerPhones, phone.id, { isPrimary: false });
  }
}

/**
 * When a number that two customers have turned out to be a stranger's. Null if one of them has answered there since, or has given
 * it only then.
 */
async function wrongSince(
  shop: ShopWriter,
  rows: readonly Row<typeof customerPhones>[],
): Promise<number | null> {
  const wrongAt = Math.max(...rows.map(({ flaggedWrongNumberAt }) => flaggedWrongNumberAt ?? 0));
  if (rows.some(({ createdAt }) => createdAt > wrongAt)) return null;
  const answered = await shop.find(
    caseContacts,
    sql`customer_id IN ${rows.map(({ customerId }) => customerId)} AND phone_used = ${rows[0]!.phone}
      AND outcome IN ${reachedOutcomes} AND occurred_at > ${wrongAt}`,
  );
  return answered.length > 0 ? null : wrongAt;
}

/**
 * Lets the waiting reminders count from now: an earlier call to one of the two was not about what the other had forgotten.
 */
async function renewReminders(shop: ShopWriter, customerIds: readonly string[]): Promise<void> {
  const theirs = sql`m.customer_id IN ${customerIds} AND ${isWaitingReminder}`;
  for (const { id } of await shop.find(messages, sql`id IN (SELECT m.id FROM ${messages} m WHERE ${theirs})`))
    await shop.update(messages, id, { createdAt: shop.now });
}

/** Includes deleted rows, which somebody may still restore or look up. */
function rowsOf({ tx, tenantId }: ShopWriter, table: SyncedTable, customerId: string) {
  return tx.all(sql`SELECT id FROM ${table} WHERE customer_id = ${customerId} AND tenant_id = ${tenantId}`, {
    id: table.columns.id!,
  }) as Promise<{ id: string }[]>;
}

async function described(shop: ShopWriter, customer: Customer): Promise<JsonObject> {
  const phones = await shop.find(customerPhones, sql`customer_id = ${customer.id}`);
  return {
    id: customer.id,
    name: customer.name,
    phones: phones.map(({ phone }) => ({ phone })),
    primary_phone: customer.primaryPhone,
    notes: customer.notes,
    tags: readTexts(customer.tags),
    is_vip: customer.isVip,
    is_blacklisted: customer.isBlacklisted,
    blacklist_reason: customer.blacklistReason,
    pays_late: customer.paysLate,
    marketing_consent: customer.marketingConsent,
  };
}

function refuseSame(target: Customer, source: Customer): void {
  if (target.id === source.id) throw new Refusal(422, 'validation_failed', { detail: 'source_id' });
}
