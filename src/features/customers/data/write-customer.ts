/*
 * Runs changes to one customer inside a single sync transaction. writeCustomer reads the row
 * within that transaction, asks isSampleCustomer which form of the transaction to hand over, and
 * returns what the work returns. If there is no row, CustomerMissing is thrown before the work
 * starts.
 */
import { isJsonObject, readJson } from '#core/data/json.ts';
import type { Reader } from '#core/db/database.ts';
import { readRow } from '#core/db/read-rows.ts';
import type { Row } from '#core/db/table.ts';
import { customers } from '#core/db/tables/customers.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import { text } from '#core/l10n/text.ts';
import { readState } from '#core/sync/sync-state.ts';
import type { SyncTransaction, SyncWriter } from '#core/sync/sync-writer.ts';

export const customerMissing = text('Client introuvable.', 'Customer not found.', 'الزبون غير موجود.');

/** The customer is gone. */
export class CustomerMissing extends ExplainedError {
  override name = 'CustomerMissing';

  constructor(id: string) {
    super(`CustomerMissing(${id})`, customerMissing);
  }
}

/**
 * Changes a customer in one transaction, which gets their row as it is at that moment. A sample customer changes on this
 * device only.
 */
export function writeCustomer<T>(
  writer: SyncWriter,
  customerId: string,
  work: (tx: SyncTransaction, customer: Row<typeof customers>) => Promise<T>,
): Promise<T> {
  return writer.transaction(async (tx) => {
    const customer = await requireCustomer(tx, tx.actor.tenantId, customerId);
    // The work must write through the transaction that it is handed. For a sample customer that is
    // tx.asServerData(), and a write through another one would miss this choice.
    return work((await isSampleCustomer(tx, customerId)) ? tx.asServerData() : tx, customer);
  });
}

export async function requireCustomer(
  read: Reader,
  tenantId: string,
  customerId: string,
): Promise<Row<typeof customers>> {
  const customer = await readRow(read, customers, tenantId, customerId);
  if (!customer) throw new CustomerMissing(customerId);
  return customer;
}

/** The server knows no sample customer. */
export async function isSampleCustomer(read: Reader, customerId: string): Promise<boolean> {
  const samples = readJson(await readState(read, 'onboarding.sample_ids'));
  // JSON that is no object, or has no customers array, counts as no samples. With
  // {"customers":["a"]}, "a" gives true and "b" gives false.
  return isJsonObject(samples) && Array.isArray(samples.customers) && samples.customers.includes(customerId);
}
