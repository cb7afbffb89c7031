import { readObject } from '#core/data/json.ts';
import { isReason, reasonMissing } from '#core/data/reason.ts';
import { textLimits } from '#core/data/text-limits.ts';
import { uuid } from '#core/db/column.ts';
import { sql } from '#core/db/sql.ts';
import type { PartialRow, SyncedTable } from '#core/db/table.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { caseItems } from '#core/db/tables/case-items.ts';
import { caseStatusHistory } from '#core/db/tables/case-status-history.ts';
import { cases } from '#core/db/tables/cases.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { customers } from '#core/db/tables/customers.ts';
import { invalid, Refusal } from '../http/refusal.ts';
import { forgetWhatWasSent } from '../store/forget-what-was-sent.ts';
import { notifications } from '../store/server-tables.ts';
import type { ShopWriter } from '../store/shop-writer.ts';
import type { Customer } from './customer-columns.ts';
import { personalData } from './personal-data.ts';

const words = ['ANONYMISER', 'ANONYMIZE'];

interface Request {
  readonly reason: string;
  readonly confirmation: string;
}

/**
 * Removes a customer's personal data, and keeps their repairs and amounts. Returns the files that have to be deleted.
 */
export async function anonymise(
  shop: ShopWriter,
  customer: Customer,
  { reason, confirmation }: Request,
  userId: string,
): Promise<string[]> {
  if (!isReason(reason, textLimits.briefReason)) throw invalid({ reason: reasonMissing });
  if (!words.includes(confirmation.trim().toUpperCase())) throw new Refusal(422, 'confirmation_mismatch');
  if (customer.openCasesCount > 0) throw new Refusal(409, 'customer_has_open_cases');
  if (customer.balanceCache !== 0 || customer.creditCache !== 0)
    throw new Refusal(409, 'customer_has_balance');

  const records = await recordsOf(shop, customer.id);
  for (const [table, blanks] of personalData) {
    const owner = table === customers ? sql`id IN ${records}` : sql`customer_id IN ${records}`;
    const rows = await shop.tx.all(
      sql`SELECT id FROM ${table} WHERE ${owner} AND tenant_id = ${shop.tenantId}`,
      { id: uuid() },
    );
    for (const { id } of rows) await shop.update(table, id, blanks as PartialRow<SyncedTable>);
    await forgetWhatWasSent(shop, rows);
    await forgetWhatWasTold(shop, rows);
  }
  for (const { id } of await shop.find(customerPhones, sql`customer_id IN ${records}`)) {
    await shop.delete(customerPhones, id);
  }
  for (const id of records) {
    await shop.update(customers, id, {
      anonymizedAt: shop.now,
      anonymizedBy: userId,
      anonymizationReason: reason,
      marketingConsent: false,
    });
  }

  // Deleted here, not by the list of personal data: that also applies to repairs that a device sends later, whose notes
  // must stay.
  const repairs = await shop.find(cases, sql`customer_id = ${customer.id}`);
  for (const { id } of repairs) await shop.update(cases, id, { intakeNotes: null, cancelNote: null });
  await forgetWhatWasSent(shop, repairs);
  // Whoever got a repair was told why.
  await forgetWhatWasTold(shop, repairs);
  const ids = repairs.map(({ id }) => id);
  // What somebody noted as a device came back is also what is wrong with it.
  const isNoted = sql`reported_problem = (SELECT reason_note FROM ${caseCycles} visit WHERE visit.id = case_cycle_id)`;
  const returned = await shop.find(caseItems, sql`case_id IN ${ids} AND ${isNoted}`);
  for (const { id } of returned) await shop.update(caseItems, id, { reportedProblem: '—' });
  await forgetWhatWasSent(shop, returned);
  // What was noted at each step, such as the end of the number on an identity card.
  const steps = await shop.find(
    caseStatusHistory,
    sql`case_id IN ${ids} AND coalesce(note, context) IS NOT NULL`,
  );
  for (const { id } of steps) await shop.update(caseStatusHistory, id, { note: null, context: null });
  const namesThem = sql`(reason_note IS NOT NULL OR bill ->> '$.invoicedTo' IS NOT NULL)`;
  const visits = await shop.find(caseCycles, sql`case_id IN ${ids} AND ${namesThem}`);
  for (const { id, bill } of visits) {
    const { invoicedTo: _, ...others } = readObject(bill);
    await shop.update(caseCycles, id, { reasonNote: null, bill: bill && JSON.stringify(others) });
  }
  await forgetWhatWasSent(shop, visits);
  const papers = await shop.find(attachments, sql`kind = 'id_document' AND case_id IN ${ids}`);
  for (const { id } of papers) await shop.delete(attachments, id);
  return papers.map(({ id }) => id);
}

/** The customer, and all records that were merged into them. */
async function recordsOf({ tx, tenantId }: ShopWriter, id: string): Promise<string[]> {
  const records = await tx.all(
    sql`WITH RECURSIVE record (id) AS (
          SELECT ${id} UNION SELECT c.id FROM ${customers} c JOIN record r ON c.merged_into_id = r.id
          WHERE c.tenant_id = ${tenantId})
        SELECT id FROM record`,
    { id: uuid() },
  );
  return records.map((record) => record.id);
}

/** Notifications to the staff can name the customer or quote notes about them. */
async function forgetWhatWasTold({ tx }: ShopWriter, rows: readonly { id: string }[]): Promise<void> {
  const ids = JSON.stringify(rows.map(({ id }) => id));
  await tx.run(
    sql`UPDATE ${notifications} SET body = ''
        WHERE json_extract(link, '$.id') IN (SELECT value FROM json_each(${ids}))`,
  );
}
