import type { PhoneLabel } from '#core/codes/customers.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { every, sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { customers } from '#core/db/tables/customers.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import { text } from '#core/l10n/text.ts';
import { shopQueryBy } from '#core/shop/shop-query.ts';

/** A phone number in the form of a customer. */
export interface PhoneInput {
  /** The stored number that this one replaces. */
  readonly id?: string | undefined;
  /** In international form: `+213555123456`. */
  readonly phone: string;
  readonly label: PhoneLabel;
  readonly isPrimary: boolean;
  readonly isWhatsapp: boolean;
}

export const phoneTaken = text(
  'Ce numéro existe déjà : {name}',
  'This number already exists: {name}',
  'هذا الرقم موجود بالفعل: {name}',
);

/** The number belongs to another customer. */
export class PhoneAlreadyUsed extends ExplainedError {
  override name = 'PhoneAlreadyUsed';
  readonly phone: string;
  readonly owner: PhoneOwner;

  constructor(phone: string, owner: PhoneOwner) {
    super(`PhoneAlreadyUsed(${phone}, ${owner.id})`, phoneTaken, { name: owner.name });
    this.phone = phone;
    this.owner = owner;
  }
}

interface PhoneOwner {
  readonly id: string;
  readonly name: string;
}

/**
 * The customer who has exactly this number, other than the customer `except`. If it has reached a stranger, that one may become a
 * customer with it.
 */
function findPhoneOwner(
  read: Reader,
  tenantId: string,
  phone: string,
  except?: string,
): Promise<PhoneOwner | undefined> {
  const condition = every(
    liveRowsOf(tenantId, 'c'),
    liveRowsOf(tenantId, 'p'),
    sql`p.phone = ${phone} AND p.flagged_wrong_number_at IS NULL`,
    except !== undefined && sql`c.id <> ${except}`,
  );
  return read.first(
    sql`SELECT c.id, c.name FROM ${customerPhones} p JOIN ${customers} c ON c.id = p.customer_id
        WHERE ${condition} LIMIT 1`,
    pick(customers, 'id', 'name'),
  );
}

/** The customer who has a number, live, for a warning while it is typed. */
export const phoneOwnerProvider = shopQueryBy(
  'phoneOwner',
  undefined,
  (read, { tenantId }, { phone, except }: { phone: string; except: string | undefined }) =>
    findPhoneOwner(read, tenantId, phone, except),
);

export async function refuseTakenPhones(
  read: Reader,
  tenantId: string,
  phones: readonly PhoneInput[],
  except?: string,
): Promise<void> {
  for (const { phone } of phones) {
    const owner = await findPhoneOwner(read, tenantId, phone, except);
    if (owner) throw new PhoneAlreadyUsed(phone, owner);
  }
}

/** Makes sure that exactly one number is the primary one: the first that is marked, or else the first of all. */
export function withOnePrimaryPhone(phones: readonly PhoneInput[]): PhoneInput[] {
  const primary = phones.find(({ isPrimary }) => isPrimary) ?? phones[0];
  return phones.map((phone) => ({ ...phone, isPrimary: phone === primary }));
}

/** The columns of a number. It is also stored as digits alone, for the search. */
export function phoneColumns({ phone, label, isPrimary, isWhatsapp }: PhoneInput) {
  const phoneDigits = phone.replace(/\D/g, '');
  const nationalDigits = phoneDigits.replace(/^(213|33|44)/, '0');
  return { phone, phoneDigits, nationalDigits, label, isPrimary, isWhatsapp };
}
