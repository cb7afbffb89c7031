import { integer } from '#core/db/column.ts';
import type { Database } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { caseCycles } from '#core/db/tables/case-cycles.ts';
import { customPeriod } from '#core/time/period.ts';
import { listClosedCycles } from '#features/reports/data/closed-cycles.ts';
import { someReportViewer } from '#features/reports/testing/some-report-viewer.ts';
import type { Member } from '../../accounts/member.ts';
import { readAccounts } from '../../exports/read-accounts.ts';
import { readIssuedInvoices } from './misprinted-papers.ts';

const always = customPeriod('2000-01-01', '2099-12-31');
const viewer = someReportViewer({ now: Date.UTC(2099, 0) });

/**
 * Remembers what the shop said of each visit when it ended: its invoice, its line in the reports and that in the accountant's
 * file. None of it may ever change, whatever the shop sets and whatever becomes of the repair.
 */
export class ClosedVisits {
  readonly #database: Database;
  readonly #member: Member;
  readonly #known = new Map<string, string>();
  #count = 0;

  constructor(database: Database, member: Member) {
    this.#database = database;
    this.#member = member;
  }

  /** To be called often: what changed before it was noted is not noticed. */
  async note(): Promise<void> {
    const ended = sql`SELECT count(*) AS count FROM ${caseCycles} WHERE closed_at IS NOT NULL`;
    const { count } = (await this.#database.first(ended, { count: integer() }))!;
    if (count === this.#count) return;
    this.#count = count;
    for (const [what, said] of await this.#read()) if (!this.#known.has(what)) this.#known.set(what, said);
  }

  async changed(): Promise<string[]> {
    const now = await this.#read();
    return [...this.#known].flatMap(([what, said]) =>
      now.get(what) === said ? [] : `${what} has changed:\n${said}\n→\n${now.get(what)}`,
    );
  }

  async #read(): Promise<ReadonlyMap<string, string>> {
    const visits = await listClosedCycles(this.#database, viewer, sql`1`);
    const { invoices } = await readAccounts(this.#database, this.#member, always);
    return new Map([
      ...(await readIssuedInvoices(this.#database)),
      ...visits.map(({ id, reference, billed, devices }): [string, string] => [
        `${reference} in reports, visit ${id}`,
        JSON.stringify([billed, devices.map(({ billedShare }) => billedShare)]),
      ]),
      ...invoices.map(({ number, repair, total, tax, closedAt, issuedAt }): [string, string] => [
        `${number} for the accountant`,
        JSON.stringify({ repair, total, tax, closedAt, issuedAt }),
      ]),
    ]);
  }
}
