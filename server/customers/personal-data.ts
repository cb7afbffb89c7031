import type { SyncedTable } from '#core/db/table.ts';
import { caseContacts } from '#core/db/tables/case-contacts.ts';
import { caseNotes } from '#core/db/tables/case-notes.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { customers } from '#core/db/tables/customers.ts';
import { messages } from '#core/db/tables/messages.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { sales } from '#core/db/tables/sales.ts';

/** What tells who somebody is, and what stands there once that is forgotten. */
export const personalData: ReadonlyMap<SyncedTable, Readonly<Record<string, string | null>>> = new Map<
  SyncedTable,
  Record<string, string | null>
>([
  [
    customers,
    {
      ...{ name: '—', searchName: null, companyName: null, nif: null, primaryPhone: null, email: null },
      ...{ address: null, wilaya: null, city: null, tags: '[]', notes: null, blacklistReason: null },
    },
  ],
  [customerPhones, { phone: '', phoneDigits: '', nationalDigits: '' }],
  [caseContacts, { phoneUsed: null, note: null }],
  [caseNotes, { body: '—' }],
  [messages, { toAddress: '', body: '' }],
  [quotes, { customerName: null, customerPhone: null }],
  [sales, { customerName: null, customerPhone: null }],
]);
