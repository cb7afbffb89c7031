import type { Reader } from '#core/db/database.ts';
import { requireRow } from '#core/db/read-rows.ts';
import type { Row } from '#core/db/table.ts';
import { customers } from '#core/db/tables/customers.ts';
import { text } from '#core/l10n/text.ts';

export const customerMissing = text('Client introuvable.', 'Customer not found.', 'الزبون غير موجود.');

export function requireCustomer(
  read: Reader,
  tenantId: string,
  customerId: string,
): Promise<Row<typeof customers>> {
  return requireRow(read, customers, tenantId, customerId, customerMissing);
}
