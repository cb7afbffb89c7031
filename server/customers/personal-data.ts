/*
 * Two views of the same knowledge: a map from each table with personal data to the values that
 * overwrite it, and a query that tells which given rows belong to an anonymised customer. The
 * map's part for customers is derived from `customerColumns`, the other tables are listed by hand.
 * The query uses the map's keys as its gate, so a table missing there yields no rows, apart from
 * unlock codes.
 */
import { uuid } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import type { SyncedTable } from '#core/db/table.ts';
import { caseContacts } from '#core/db/tables/case-contacts.ts';
import { caseNotes } from '#core/db/tables/case-notes.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { customers } from '#core/db/tables/customers.ts';
import { itemSecrets } from '#core/db/tables/item-secrets.ts';
import { messages } from '#core/db/tables/messages.ts';
import { payments } from '#core/db/tables/payments.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { sales } from '#core/db/tables/sales.ts';
import { customerColumns } from './customer-columns.ts';

/**
 * Tests whether the key is present, not its value, because null is itself a replacement: `nif`
 * becomes null, while `smsLocale` has no such key and keeps what it holds.
 */
const blanks = Object.fromEntries(
  Object.entries(customerColumns).flatMap(([name, fate]) =>
    'anonymised' in fate ? [[name, fate.anonymised]] : [],
  ),
);

/** The columns that identify a customer, and what replaces each value when the customer is anonymised. */
export const personalData: ReadonlyMap<SyncedTable, Readonly<Record<string, string | null>>> = new Map<
  SyncedTable,
  Record<string, string | null>
>([
  [customers, blanks],
  [customerPhones, { phone: '', phoneDigits: '', nationalDigits: '' }],
  [caseContacts, { phoneUsed: null, note: null }],
  [caseNotes, { body: '—' }],
  [messages, { toAddress: '', body: '' }],
  [payments, { note: null, reason: null, deletedReason: null }],
  [
    quotes,
    {
      customerName: null,
      customerPhone: null,
      note: null,
      internalNote: null,
      refusalReason: null,
      cancelReason: null,
    },
  ],
  [sales, { customerName: null, customerPhone: null, note: null, voidReason: null }],
]);

/**
 * The rows of a table that held a customer's personal data. Deleted rows are included, so that devices overwrite them
 * too.
 */
export async function forgottenAmong(
  read: Reader,
  table: SyncedTable,
  ids: readonly string[],
): Promise<ReadonlySet<string>> {
  // Unlock codes are only deleted to be forgotten.
  if (table === itemSecrets) return new Set(ids);
  if (!personalData.has(table) || ids.length === 0) return new Set();
  // A customer's row is matched by its own id, any other through `customer_id`, so a table added
  // to the map needs that column.
  const owner = table === customers ? sql`id` : sql`customer_id`;
  const rows = await read.all(
    sql`SELECT id FROM ${table}
        WHERE id IN ${ids} AND ${owner} IN (SELECT id FROM ${customers} WHERE anonymized_at IS NOT NULL)`,
    { id: uuid() },
  );
  return new Set(rows.map(({ id }) => id));
}
