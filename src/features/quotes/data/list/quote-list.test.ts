/*
 * Runs the conditions and totals of the quote list against a small database. The rows are written
 * once and only read by the tests, so these do not depend on their order. A new row can change the
 * expected ids and totals of several tests at once.
 */
import { beforeAll, expect, it } from 'vitest';
import type { Database } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import type { PartialRow } from '#core/db/table.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { customers } from '#core/db/tables/customers.ts';
import { quoteItems } from '#core/db/tables/quote-items.ts';
import { quotes } from '#core/db/tables/quotes.ts';
import { someRow, testDatabase } from '#core/db/test-database.ts';
import { someViewer } from '#core/shop/some-viewer.ts';
import { customPeriod } from '#core/time/period.ts';
import { everyQuote, filteredBy, type QuoteListFilter, readQuoteTotals } from './quote-list.ts';

let db: Database;
const owner = { ...someViewer(), today: '2026-04-30' };

beforeAll(async () => {
  db = testDatabase();
  // The given fields come last and replace the defaults. Unless a test needs otherwise, a quote
  // was issued on 20 April 2026 and has a total of 1000.
  const quote = (id: string, row: PartialRow<typeof quotes>) =>
    someRow(quotes, { id, number: `DEV-${id}`, issuedAt: Date.UTC(2026, 3, 20), total: 1000, ...row });
  const ofAmel = { customerId: 'amel' };
  await db.batch([
    someRow(customers, { id: 'amel', name: 'Amel Benali', primaryPhone: '+213555888888' }),
    someRow(customerPhones, {
      id: 'of a stranger',
      ...ofAmel,
      phone: '+213555888888',
      flaggedWrongNumberAt: 1,
    }),
    someRow(customerPhones, { id: 'hers', ...ofAmel, phone: '+213555123456' }),
    quote('draft', { validUntil: '2026-05-02' }),
    quote('sent', {
      status: 'sent',
      validUntil: '2026-05-03',
      customerId: 'amel',
      // As they were when the quote was written. Both were corrected since.
      customerName: 'Amel Benalli',
      customerPhone: '+213555999999',
    }),
    quote('over', {
      status: 'sent',
      validUntil: '2026-04-29',
      customerName: 'Société Élan',
      customerPhone: '+213661120123',
    }),
    quote('yes', { status: 'accepted', convertedCaseId: 'repair' }),
    quote('yes2', { status: 'accepted', issuedAt: Date.UTC(2026, 2, 1) }),
    quote('no', { status: 'refused' }),
    quote('back', { status: 'cancelled', total: 9999 }),
    quote('there', { branchId: 'oran' }),
    someRow(quoteItems, { id: 'i', quoteId: 'no', itemIndex: 1, brand: 'Samsung', model: 'Galaxy A52' }),
  ]);
});

/**
 * Returns the ids that were found, in alphabetical order and joined by spaces, or an empty string
 * for none.
 */
async function listed(filter: Partial<QuoteListFilter>, viewer = owner): Promise<string> {
  const where = filteredBy(viewer, { ...everyQuote, ...filter }, Date.UTC(2026, 3, 30));
  // The left join keeps quotes without a stored customer, such as 'over', which an inner join
  // would drop.
  const found = await db.all(
    sql`SELECT q.id FROM ${quotes} q LEFT JOIN ${customers} cu ON cu.id = q.customer_id WHERE ${where} ORDER BY q.id`,
    { id: quotes.columns.id },
  );
  return found.map(({ id }) => id).join(' ');
}

// With 30 April as today, the limit for expiring soon is 2 May: 'draft' is just within it, 'sent'
// is a day late, and 'over' has already expired. Searching for 'benali' finds the customer's
// present name, as the quote itself says 'Benalli'. '0555 12' matches +213555123456, so the
// leading 0 stands for the country code.
it.each<[Partial<QuoteListFilter>, string]>([
  [{ status: 'sent' }, 'over sent'],
  [{ expiringSoon: true }, 'draft'],
  [{ customer: { id: 'amel', name: 'Amel' } }, 'sent'],
  [{ period: customPeriod('2026-03-01', '2026-03-31') }, 'yes2'],
  [{ search: 'dev-yes' }, 'yes yes2'],
  [{ search: 'benali' }, 'sent'],
  [{ search: 'societe elan' }, 'over'],
  [{ search: '0555 12' }, 'sent'],
  [{ search: '01 23' }, 'over'],
  [{ search: 'samsung gal' }, 'no'],
  [{ search: '50%' }, ''],
])('finds by %j', async (filter, ids) => {
  expect(await listed(filter)).toBe(ids);
});

it('shows whoever works in one branch the quotes of that branch alone', async () => {
  // 'there' is a draft as well, but belongs to the branch 'oran', so only the branch keeps it out.
  expect(await listed({ status: 'draft' }, { ...owner, branchIds: ['alger'] })).toBe('draft');
});

// All 8 quotes are counted, but the cancelled one adds nothing to the amount: 7 × 1000 = 7000. Two
// of the three answered quotes were accepted, which gives 6666 after rounding down; 'over' expired
// without an answer and is left out. One of the two accepted quotes has become a repair, hence
// 5000.
it('adds up the quotes that count, and tells how many were accepted and carried out', async () => {
  const where = filteredBy(owner, everyQuote, 0);
  expect(await readQuoteTotals(db, where)).toEqual({
    count: 8,
    amount: 7000,
    acceptanceRate: 6666,
    conversionRate: 5000,
  });
});
