import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { queryOfCase } from '#core/shop/shop-query.ts';
import { readCustomerProfile } from '#features/customers/data/index.ts';

/** The customer of a repair, read by the repair's id: so the page need not wait for the repair before it reads them. */
export const caseCustomerProvider = queryOfCase('caseCustomer', undefined, (read, viewer, caseId) =>
  readCustomerProfile(read, viewer, sql`(SELECT customer_id FROM ${cases} WHERE id = ${caseId})`),
);
