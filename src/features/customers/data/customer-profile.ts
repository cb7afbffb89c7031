import { readTexts } from '#core/data/json.ts';
import { notDeleted } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { readRow } from '#core/db/read-rows.ts';
import type { Shaped } from '#core/db/rows.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import { pick, type Row } from '#core/db/table.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { customers } from '#core/db/tables/customers.ts';
import { takesMessages } from '#core/phone/phone.ts';
import { shopQueryBy } from '#core/shop/shop-query.ts';
import type { OfShop } from '#core/shop/viewer.ts';

/** A customer with everything that their page shows. */
export interface CustomerProfile extends Omit<Row<typeof customers>, 'tags'> {
  readonly tags: readonly string[];
  /** The primary number first, the others in the order in which they were added. */
  readonly phones: readonly CustomerPhone[];
}

const phoneShape = pick(
  customerPhones,
  'id',
  'phone',
  'label',
  'isPrimary',
  'isWhatsapp',
  'flaggedWrongNumberAt',
);

export type CustomerPhone = Shaped<typeof phoneShape>;

/** Undefined if there is no such customer any more. */
export const customerDetailProvider = shopQueryBy('customerDetail', undefined, readCustomerProfile);

export async function readCustomerProfile(
  read: Reader,
  { tenantId }: OfShop,
  id: string | Sql,
): Promise<CustomerProfile | undefined> {
  const [customer, phones] = await Promise.all([
    readRow(read, customers, tenantId, id),
    read.all(
      sql`SELECT * FROM ${customerPhones} WHERE customer_id = ${id} AND ${notDeleted()}
          ORDER BY is_primary DESC, created_at, rowid`,
      phoneShape,
    ),
  ]);
  return customer && { ...customer, tags: readTexts(customer.tags), phones };
}

type Reached = Pick<CustomerProfile, 'phones'>;

/** The number to call: if all were marked as wrong, one of those all the same. */
export function primaryPhoneOf({ phones }: Reached): CustomerPhone | undefined {
  return phones.find(isTheirs) ?? phones[0];
}

/** The number for WhatsApp: one that is marked for it, or else the first. Nobody writes to a stranger's. */
export function whatsappPhoneOf({ phones }: Reached): CustomerPhone | undefined {
  const reached = phones.filter((phone) => isTheirs(phone) && takesMessages(phone.phone));
  return reached.find(({ isWhatsapp }) => isWhatsapp) ?? reached[0];
}

const isTheirs = ({ flaggedWrongNumberAt }: CustomerPhone) => flaggedWrongNumberAt === null;
