/*
 * Turns rows of a customer file into findings, and creates or updates customers with their phone
 * numbers. All rows of a portion are read first, then one query finds who owns their numbers, and
 * each row is judged in order. Judging writes nothing to the database: a finding carries a
 * function that does so later. The map place.brought links numbers to customers that earlier rows
 * bring along, so the order of the rows matters.
 */
import { customerTypes, smsLanguages } from '#core/codes/customers.ts';
import type { ImportFieldOf } from '#core/codes/imports.ts';
import { groupBy } from '#core/data/group-by.ts';
import { readTexts } from '#core/data/json.ts';
import { newId } from '#core/data/new-id.ts';
import { textLimits } from '#core/data/text-limits.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { customers } from '#core/db/tables/customers.ts';
import { toLatinDigits } from '#core/l10n/digits.ts';
import { type CustomerInput, customerColumns, phoneColumns } from '#features/customers/data/index.ts';
import type { ImportWriter } from '../journal/import-writer.ts';
import { readEmail, readFlag, readPhones } from '../values/read-values.ts';
import { RowReader } from '../values/row-reader.ts';
import { sameName } from '../values/same-name.ts';
import { whatIsSaid } from '../values/what-is-said.ts';
import { readWilaya } from '../values/wilayas.ts';
import type { Examination, Finding, ImportKind, ImportRow } from './import-kind.ts';

type Field = ImportFieldOf<'customers'>;

/**
 * The name comes first on purpose of use: writeRows puts the error of a row that cannot be written
 * on the first required field.
 */
const required: readonly Field[] = ['name', 'phone'];

export const customersImport: ImportKind<'customers'> = {
  type: 'customers',
  table: customers,
  required,
  // There is no option to create duplicates: two customers cannot have the same phone number.
  strategies: ['skip', 'update'],
  async examine(place, rows) {
    const people = rows.map(readPerson);
    const findOwner = await ownersOf(
      place,
      people.flatMap(({ phones }) => phones),
    );
    return people.map(({ row, given, phones }): Finding => {
      // If two rows share a number that the shop does not know, the first gets a new id and the
      // second finds that id in place.brought. It is then skipped or becomes an update, depending
      // on the strategy.
      const ownerOf = (phone: string) => findOwner(phone, given.name)?.id ?? place.brought.get(phone);
      const [known, ...others] = phones.map(ownerOf);
      // This comes before the check for errors, so a row whose first number has an owner is
      // skipped even if other cells are wrong.
      if (known && place.strategy === 'skip') {
        return { outcome: 'skipped', isDuplicate: true, errors: { phone: ['phone_already_used'] } };
      }
      // A row may not join two customers. If its first number belongs to A and its second to B, it
      // is refused, as it is when only the second has an owner. A second number without an owner
      // is fine.
      if (others.some((other) => other && other !== known)) row.refuse('phone_2', 'phone_taken');
      if (row.isWrong) return { outcome: 'refused', errors: row.errors };
      // The id is chosen before anything is written, so that later rows can already refer to the
      // new customer.
      const id = known ?? newId(place.now);
      for (const phone of phones) if (!ownerOf(phone)) place.brought.set(phone, id);
      if (known) {
        const write = (writer: ImportWriter) => updatePerson(writer, id, given, phones);
        return { outcome: 'updated', isDuplicate: true, write };
      }
      return { outcome: 'created', write: (writer) => createPerson(writer, id, given, phones) };
    });
  },
};

const limits = textLimits.customer;

type Given = Partial<Omit<CustomerInput, 'phones'>>;

/** The customer's data in a row. */
function readPerson(cells: ImportRow) {
  const row = new RowReader<Field>(cells, required);
  const companyName = row.text('company_name', 2, limits.name);
  const nif = row.read('nif', readNif, 'format');
  const type = row.code('type', customerTypes, {
    business: ['société', 'pro', 'professionnel'],
    individual: ['personne'],
  });
  // The company's details fill gaps in each other. A row with only the name "Atlas" and a nif
  // becomes a business whose company name is "Atlas" too. A type that is given is kept.
  const name = row.text('name', 2, limits.name);
  const said = {
    name,
    type: type ?? (companyName || nif ? 'business' : null),
    companyName: companyName ?? (nif || type === 'business' ? name : null),
    nif,
    email: row.read('email', readEmail, 'email'),
    address: row.lines('address', 0, limits.address),
    wilaya: row.read('wilaya', readWilaya, 'in'),
    city: row.text('city', 0, limits.city),
    tags: row.read('tags', readTags, 'max'),
    notes: row.lines('notes', 0, limits.notes),
    smsLocale: row.code('locale', smsLanguages, languageNames),
    marketingConsent: row.read('marketing_consent', readFlag, 'boolean'),
  };
  // One cell may hold several numbers. The set drops repeated ones but keeps their order, and the
  // first number decides who the customer is and becomes the primary one of a new customer.
  const numbers = [row.read('phone', readPhones, 'phone'), row.read('phone_2', readPhones, 'phone')];
  const phones = [...new Set(numbers.flatMap((cell) => cell ?? []))];
  const given: Given = whatIsSaid(said);
  return { row, given, phones };
}

const languageNames = {
  fr: ['french', 'الفرنسية'],
  ar: ['arabe', 'arabic'],
  en: ['anglais', 'الإنجليزية'],
} as const;

/**
 * Accepts Arabic digits and spaces between the digits, but the result must have exactly 15 digits.
 */
function readNif(text: string): string | undefined {
  const digits = toLatinDigits(text).replace(/\s/g, '');
  return /^\d{15}$/.test(digits) ? digits : undefined;
}

function readTags(text: string): string[] | undefined {
  const tags = text.split(/[,،;|\n]/).map((tag) => tag.trim().toLowerCase());
  // "VIP, vip; garage" gives two tags, as the limit of 10 counts after empty and repeated ones are
  // dropped. A single tag that is too long rejects the whole cell.
  const each = [...new Set(tags.filter(Boolean))];
  return each.length <= 10 && each.every((tag) => tag.length <= limits.tag) ? each : undefined;
}

/** Finds the customer who has a phone number. */
export type FindOwner = (
  phone: string,
  name: string | undefined,
) => { readonly id: string; readonly isBlacklisted: boolean } | undefined;

/**
 * Finds the shop's customers by phone number. A number that is known to be wrong finds its customer only together with the
 * name: under another name, it may be the person whom it reaches now. Of two with the same name, it is the one who answers there.
 * The order of the join makes SQLite use the index.
 */
export async function ownersOf(
  { tx, tenantId }: Pick<Examination, 'tx' | 'tenantId'>,
  phones: readonly string[],
): Promise<FindOwner> {
  // Numbers not flagged as wrong sort first, so that the search by name below meets them before
  // flagged ones.
  const known = await tx.all(
    sql`SELECT p.phone, p.flagged_wrong_number_at, c.id, c.name, c.is_blacklisted
        FROM ${customerPhones} p CROSS JOIN ${customers} c ON c.id = p.customer_id
        WHERE p.phone IN ${[...new Set(phones)]} AND ${liveRowsOf(tenantId, 'p')} AND ${liveRowsOf(tenantId, 'c')}
        ORDER BY p.flagged_wrong_number_at IS NOT NULL`,
    {
      ...pick(customerPhones, 'phone', 'flaggedWrongNumberAt'),
      ...pick(customers, 'id', 'name', 'isBlacklisted'),
    },
  );
  const byPhone = groupBy(known, ({ phone }) => phone);
  // A customer with the same name wins, even if the number is flagged for them. Otherwise only an
  // owner without the flag counts, whatever the name. If neither exists, the number is free for a
  // new customer.
  return (phone, name = '') => {
    const owners = byPhone.get(phone);
    return (
      owners?.find((owner) => sameName(owner.name) === sameName(name)) ??
      owners?.find(({ flaggedWrongNumberAt }) => flaggedWrongNumberAt === null)
    );
  };
}

export async function createPerson(
  writer: ImportWriter,
  id: string,
  given: Given,
  phones: readonly string[],
): Promise<void> {
  const customer = { name: '', ...given, phones: phones.map(asPhone) };
  const marketingConsentAt = given.marketingConsent ? writer.shop.now : null;
  // The customer is written before the phones that refer to it. The id comes last, so that it is
  // the one that examine handed out.
  await writer.create(customers, { ...customerColumns(customer, customer.phones), marketingConsentAt, id });
  for (const phone of customer.phones) await addPhone(writer, id, phone);
}

/** Empty cells leave the customer's values as they are. */
async function updatePerson(
  writer: ImportWriter,
  id: string,
  given: Given,
  phones: readonly string[],
): Promise<void> {
  // Read at the time of writing, because an earlier row of the same portion may have created or
  // changed this customer.
  const stored = (await writer.shop.read(customers, id))!;
  const known = await writer.shop.find(customerPhones, sql`customer_id = ${id}`);
  // The row's values come last and so replace the stored ones. Stored tags are text and must
  // become a list first.
  const columns = customerColumns(
    { ...stored, tags: readTexts(stored.tags), phones: known, ...given },
    known,
  );
  // The date moves only when the consent itself changes. Importing the same "yes" again keeps the
  // first date, and a withdrawn consent clears it.
  const consentChanges = columns.marketingConsent !== stored.marketingConsent;
  await writer.update(customers, stored, {
    ...columns,
    ...(consentChanges && { marketingConsentAt: columns.marketingConsent ? writer.shop.now : null }),
  });
  const added = phones.filter((phone) => !known.some((other) => other.phone === phone));
  // Any index but 0 makes the number secondary, so the customer's primary number stays as it is.
  for (const phone of added) await addPhone(writer, id, { ...asPhone(phone, 1) });
}

function asPhone(phone: string, index: number) {
  return { phone, label: 'mobile', isPrimary: index === 0, isWhatsapp: true } as const;
}

/**
 * The customer's id is also passed as the record id. Without it, the phone would count as a record
 * of its own and would not be undone together with the customer.
 */
async function addPhone(writer: ImportWriter, customerId: string, phone: ReturnType<typeof asPhone>) {
  await writer.create(customerPhones, { ...phoneColumns(phone), customerId }, customerId);
}
