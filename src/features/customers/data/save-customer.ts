import type { CustomerType } from '#core/codes/customers.ts';
import { readTexts } from '#core/data/json.ts';
import { mergeChanges } from '#core/data/merge-changes.ts';
import { normaliseSearchName } from '#core/data/search-name.ts';
import { trimToNull } from '#core/data/trim-to-null.ts';
import { changedValues } from '#core/db/changed-values.ts';
import { notDeleted } from '#core/db/conditions.ts';
import { sql } from '#core/db/sql.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { customers } from '#core/db/tables/customers.ts';
import type { SyncTransaction } from '#core/sync/sync-writer.ts';
import { type PhoneInput, phoneColumns, refuseTakenPhones, withOnePrimaryPhone } from './customer-phones.ts';
import { requireCustomer } from './require-customer.ts';

/** A customer as somebody typed them. */
export interface CustomerInput {
  readonly name: string;
  readonly phones: readonly PhoneInput[];
  readonly type?: CustomerType;
  /** Only stored for a business. */
  readonly companyName?: string | null;
  readonly nif?: string | null;
  readonly email?: string | null;
  readonly address?: string | null;
  readonly wilaya?: string | null;
  readonly city?: string | null;
  /** The language in which the customer gets messages. */
  readonly smsLocale?: string;
  readonly tags?: readonly string[];
  readonly notes?: string | null;
  readonly marketingConsent?: boolean;
}

/**
 * Adds a customer with their phone numbers, as part of a larger transaction.
 *
 *     const customerId = await createCustomer(tx, { name: 'Amel', phones: [phone] });
 */
export async function createCustomer(
  tx: SyncTransaction,
  customer: CustomerInput,
  id?: string,
): Promise<string> {
  const phones = withOnePrimaryPhone(customer.phones);
  await refuseTakenPhones(tx, tx.actor.tenantId, phones);
  const columns = customerColumns(customer, phones);
  const marketingConsentAt = columns.marketingConsent ? tx.now : null;
  const customerId = await tx.create(customers, { ...columns, marketingConsentAt }, { id });
  for (const phone of phones) await tx.create(customerPhones, { ...phoneColumns(phone), customerId });
  return customerId;
}

/** Adds another number to a customer, who gives a new one at the counter. */
export async function addCustomerPhone(
  tx: SyncTransaction,
  { customerId, phone }: { customerId: string; phone: string },
): Promise<void> {
  const added = { phone, label: 'mobile', isPrimary: false, isWhatsapp: true } as const;
  await refuseTakenPhones(tx, tx.actor.tenantId, [added], customerId);
  await tx.create(customerPhones, { ...phoneColumns(added), customerId });
}

/**
 * Saves the changes that a member made to a customer since `before`. What colleagues have changed meanwhile is kept.
 */
export async function updateCustomer(
  tx: SyncTransaction,
  customerId: string,
  entered: CustomerInput,
  before?: CustomerInput,
): Promise<void> {
  const stored = await requireCustomer(tx, tx.actor.tenantId, customerId);
  const known = await tx.all(
    sql`SELECT * FROM ${customerPhones} WHERE customer_id = ${customerId} AND ${notDeleted()}`,
    customerPhones,
  );
  const current: CustomerInput = { ...stored, tags: readTexts(stored.tags), phones: known };
  const typed = { ...entered, phones: withCorrectedAsNew(entered.phones, before?.phones ?? known) };
  const customer = before ? mergeChanges(before, typed, current) : typed;
  const phones = withOnePrimaryPhone(customer.phones);
  // Numbers that the customer has already are not checked: two devices may have given the same number to two
  // customers, and both must stay editable until they are merged.
  const others = phones.filter(({ phone }) => !known.some((own) => own.phone === phone));
  await refuseTakenPhones(tx, tx.actor.tenantId, others, customerId);
  const columns = customerColumns(customer, phones);
  const consentChanges = columns.marketingConsent !== stored.marketingConsent;
  await tx.update(customers, customerId, {
    ...changedValues(stored, columns),
    ...(consentChanges && { marketingConsentAt: columns.marketingConsent ? tx.now : null }),
  });

  for (const { id } of known) {
    if (!phones.some((phone) => phone.id === id)) await tx.delete(customerPhones, id);
  }
  for (const phone of phones) {
    const values = phoneColumns(phone);
    const row = known.find(({ id }) => id === phone.id);
    if (row) await tx.update(customerPhones, row.id, changedValues(row, values));
    // This also restores a number that a colleague has removed meanwhile.
    else await tx.create(customerPhones, { ...values, customerId });
  }
}

/** A stored number never changes. A corrected one becomes a new row, and the old row is deleted. */
function withCorrectedAsNew(phones: readonly PhoneInput[], before: readonly PhoneInput[]): PhoneInput[] {
  return phones.map((entered) => {
    const isKept = before.some(({ id, phone }) => id === entered.id && phone === entered.phone);
    return isKept ? entered : { ...entered, id: undefined };
  });
}

/** The columns of a customer, from what was typed. */
export function customerColumns(customer: CustomerInput, phones: readonly PhoneInput[]) {
  const { type = 'individual', smsLocale = 'fr', tags = [], marketingConsent = false } = customer;
  const name = customer.name.trim();
  return {
    type,
    name,
    searchName: normaliseSearchName(name),
    companyName: type === 'business' ? trimToNull(customer.companyName) : null,
    nif: trimToNull(customer.nif),
    primaryPhone: phones.find(({ isPrimary }) => isPrimary)?.phone ?? null,
    email: trimToNull(customer.email),
    address: trimToNull(customer.address),
    wilaya: trimToNull(customer.wilaya),
    city: trimToNull(customer.city),
    smsLocale,
    tags: JSON.stringify(tags),
    notes: trimToNull(customer.notes),
    marketingConsent,
  };
}
