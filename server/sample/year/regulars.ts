/*
 * Decides who walks in: a company, somebody who was here before, or a new person, who is then
 * added to the book with a phone number. New people join the list of known ones, from which later
 * visits draw, so visits must be asked for in order of time.
 */
import type { CustomerType } from '#core/codes/customers.ts';
import { normaliseSearchName } from '#core/data/search-name.ts';
import { customerPhones } from '#core/db/tables/customer-phones.ts';
import { customers } from '#core/db/tables/customers.ts';
import { phoneColumns } from '#features/customers/data/index.ts';
import { companies, familyNames, firstNames } from './names.ts';
import type { YearBook } from './year-book.ts';

/** The shop's customers: new ones, and more and more returning ones. */
export class Regulars {
  readonly #book: YearBook;
  /**
   * Companies are not in here, so their share of the visits stays separate.
   */
  readonly #known: string[] = [];
  readonly #companies: readonly string[];
  #phones = 0;

  constructor(book: YearBook, since: number) {
    // Adding the companies below already uses the book, so it must be set first.
    this.#book = book;
    this.#companies = companies.map((name) =>
      this.#add(since, { name, companyName: name, type: 'business' }),
    );
  }

  visitor(at: number): string {
    const { random } = this.#book;
    if (random.chance(0.06)) return random.pick(this.#companies);
    // Of 100 visits about 6 are by companies, 68 by known people and 26 by new ones. While nobody
    // is known, everyone but a company is new.
    if (this.#known.length > 0 && random.chance(0.72)) return random.pick(this.#known);
    const isArabic = random.chance(0.15);
    // Each name is a pair of spellings. One index for both keeps the scripts from mixing.
    const script = isArabic ? 1 : 0;
    const name = `${random.pick(firstNames)[script]} ${random.pick(familyNames)[script]}`;
    const id = this.#add(at, { name, smsLocale: isArabic ? 'ar' : 'fr', isVip: random.chance(0.03) });
    this.#known.push(id);
    return id;
  }

  #add(
    at: number,
    person: { name: string; companyName?: string; type?: CustomerType; smsLocale?: string; isVip?: boolean },
  ) {
    const phone = this.#phone();
    const searchName = normaliseSearchName(person.name);
    const customerId = this.#book.add(customers, at, { ...person, searchName, primaryPhone: phone });
    const isWhatsapp = this.#book.random.chance(0.8);
    const columns = phoneColumns({ phone, label: 'mobile', isPrimary: true, isWhatsapp });
    this.#book.add(customerPhones, at, { ...columns, customerId });
    return customerId;
  }

  /** From a range of numbers that is hardly ever assigned. */
  #phone(): string {
    this.#phones += 1;
    // As 37 and 9000 have no common factor, the last four digits repeat only after 9000 phones.
    // The first gets 1037, the second 1074.
    const digits = 1000 + ((this.#phones * 37) % 9000);
    return `+213${this.#book.random.pick(['55', '66', '77'])}000${digits}`;
  }
}
