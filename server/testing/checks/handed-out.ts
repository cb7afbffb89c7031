import { nullable, string, uuid } from '#core/db/column.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { addDays, type Day, dayOf } from '#core/time/day.ts';
import { customPeriod } from '#core/time/period.ts';
import { defaultZone } from '#core/time/zone.ts';
import type { Member } from '../../accounts/member.ts';
import { readAccounts } from '../../exports/read-accounts.ts';
import { documentNumber } from '../../rules/document-numbers.ts';
import { numbered } from '../../sync/numbered-tables.ts';
import { changedInvoices, type IssuedInvoices, readIssuedInvoices } from './misprinted-papers.ts';

/**
 * The papers that a shop has handed out. A number belongs to one paper for good, invoices have no gaps, and the accountant's
 * file of a past day says the same whenever it is made.
 */
export class HandedOut {
  /** By the id of what they belong to, and the other way round. */
  readonly #numbers = new Map<string, string>();
  readonly #owners = new Map<string, string>();
  readonly #invoices: IssuedInvoices[] = [];
  readonly #files = new Map<Day, string>();
  readonly #faults: string[] = [];
  readonly #owner: Member;

  constructor(owner: Member) {
    this.#owner = owner;
  }

  /** Somebody prints what a device knows. */
  async print(read: Reader): Promise<void> {
    this.#invoices.push(await readIssuedInvoices(read));
    for (const { id, number } of await readNumbers(read)) {
      const before = this.#numbers.get(id) ?? number;
      if (before !== number) this.#faults.push(`${before} was printed, and is ${number} now`);
      this.#numbers.set(id, before);
      const owner = this.#owners.get(number) ?? id;
      if (owner !== id) this.#faults.push(`${number} was given twice`);
      this.#owners.set(number, owner);
    }
  }

  /** The accountant gets the file of the last day that is over. */
  async close(read: Reader, now: number): Promise<void> {
    const day = addDays(dayOf(now, defaultZone), -1);
    if (!this.#files.has(day)) this.#files.set(day, await fileOf(read, this.#owner, day));
  }

  /** What differs now from what was handed out. */
  async faults(server: Reader): Promise<string[]> {
    await this.print(server);
    const issued = await readIssuedInvoices(server);
    const files = await Promise.all(
      [...this.#files].map(async ([day, said]) => {
        const now = await fileOf(server, this.#owner, day);
        return now === said ? [] : [`The accountant's file of ${day} was\n${said}\nand is\n${now}`];
      }),
    );
    return [
      ...this.#faults,
      ...(await missingInvoices(server)),
      ...this.#invoices.flatMap((before) => changedInvoices(before, issued)),
      ...files.flat(),
    ];
  }
}

async function readNumbers(read: Reader) {
  const numbers = numbered.map(({ table, column }) =>
    read.all(sql`SELECT id, ${column} AS number FROM ${table}`, { id: uuid(), number: string() }),
  );
  return (await Promise.all(numbers)).flat();
}

async function missingInvoices(read: Reader): Promise<string[]> {
  const rows = await read.all(
    sql`SELECT invoice_number AS number FROM ${cases} WHERE invoice_number IS NOT NULL ORDER BY 1`,
    { number: nullable(string()) },
  );
  const expected = rows.map((_, index) => documentNumber('FAC', index + 1));
  return rows.some(({ number }, index) => number !== expected[index])
    ? [`Invoices have gaps: ${rows.map(({ number }) => number).join()}`]
    : [];
}

/** Without the names of customers, which can be corrected. */
async function fileOf(read: Reader, owner: Member, day: Day): Promise<string> {
  const { received, invoices } = await readAccounts(read, owner, customPeriod(day, day));
  const lines = [...received, ...invoices].map(({ customer: _, ...line }) =>
    JSON.stringify({ ...line, nif: undefined }),
  );
  return lines.join('\n');
}
