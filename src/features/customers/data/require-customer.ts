/*
 * Reads one customer row of a tenant and stops with words for the member when that customer can't
 * be used. requireCustomer leaves the lookup to requireRow and hands it customerMissing, while
 * customerToServe builds on it and also refuses a row whose anonymizedAt is set.
 */
import type { Reader } from '#core/db/database.ts';
import { requireRow } from '#core/db/read-rows.ts';
import { RowMissing } from '#core/db/row-missing.ts';
import type { Row } from '#core/db/table.ts';
import { customers } from '#core/db/tables/customers.ts';
import { text } from '#core/l10n/text.ts';

export const customerMissing = text('Client introuvable.', 'Customer not found.', 'الزبون غير موجود.');

const customerForgotten = text(
  'Ce client a été anonymisé : choisissez-en un autre.',
  'This customer was anonymised: choose another one.',
  'تم إخفاء هوية هذا الزبون: اختر زبونًا آخر.',
);

/**
 * Reads a customer for a new repair or sale. Throws if they were anonymised meanwhile: nobody would know who owes the
 * money.
 */
export async function customerToServe(
  read: Reader,
  tenantId: string,
  customerId: string,
): Promise<Row<typeof customers>> {
  const customer = await requireCustomer(read, tenantId, customerId);
  // An anonymised customer still has a row, so the lookup above succeeds and only this test stops
  // them.
  if (customer.anonymizedAt !== null) throw new RowMissing(customers, customerId, customerForgotten);
  return customer;
}

export function requireCustomer(
  read: Reader,
  tenantId: string,
  customerId: string,
): Promise<Row<typeof customers>> {
  return requireRow(read, customers, tenantId, customerId, customerMissing);
}
