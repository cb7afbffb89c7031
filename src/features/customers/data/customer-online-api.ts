/*
 * Asks the server for the work on customers that it alone carries out: a merge with its preview,
 * the anonymising of a customer, and a statement of account. Requests that only read go through
 * `server.ask`, together with a function that turns the untyped answer into a typed value.
 * Requests that change something go through `server.act`, with an id from the caller, a check of
 * the answer, and a test on the local database that tells whether the change has already arrived.
 * A merge needs its preview first, since it takes the two customers from there. Values that the
 * answer leaves out are read as empty ones.
 */
import { dataIn } from '#core/api/own-answer.ts';
import { url } from '#core/api/url.ts';
import { asObject, InvalidAnswerError } from '#core/data/json-fields.ts';
import { objectOf, objectsOf, textOf, textsOf, wholeOf } from '#core/data/json-values.ts';
import { countRows } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { customers } from '#core/db/tables/customers.ts';
import { service } from '#core/providers/index.ts';
import { type ServerAction, serverActionProvider } from '#core/sync/server-action.ts';
import type { Period } from '#core/time/period.ts';
import type { Statement } from '#documents/customers/customer-statement.ts';

/** Actions on customers that only the server can carry out. The changed rows arrive with the next sync. */
export const customerOnlineApiProvider = service('customerOnlineApi', (ref) =>
  createCustomerOnlineApi(ref.watch(serverActionProvider)),
);

export type MergeSide = 'target' | 'source';

/** A customer as the server describes them before a merge. */
export interface DescribedCustomer {
  readonly id: string;
  readonly name: string;
  readonly phones: readonly string[];
  readonly notes: string | undefined;
  readonly tags: readonly string[];
  readonly isVip: boolean;
  readonly isBlacklisted: boolean;
  readonly blacklistReason: string | undefined;
  readonly paysLate: boolean;
  readonly marketingConsent: boolean;
}

/**
 * One field in which the two records are compared, with the value of each side and the side that
 * is proposed.
 */
export interface MergeField {
  /** The server's name of the field, such as `company_name`. */
  readonly field: string;
  /**
   * Both are text, whatever type the answer had, and an empty string where a side has no value.
   */
  readonly values: Readonly<Record<MergeSide, string>>;
  /**
   * Anything in the answer other than `source` is read as `target`, so in doubt the record that
   * stays keeps its value.
   */
  readonly choice: MergeSide;
}

/** What a merge of two records of the same person would do. The target stays, the source is archived. */
export interface MergePreview {
  readonly target: DescribedCustomer;
  readonly source: DescribedCustomer;
  readonly fields: readonly MergeField[];
  readonly caseCount: number;
  readonly paymentCount: number;
  /**
   * The codes of the warnings, not sentences to show.
   */
  readonly warnings: readonly string[];
  readonly tags: readonly string[];
}

export function createCustomerOnlineApi(server: ServerAction) {
  // The preview and the merge name the two records through this one function, so they cannot
  // differ on which of them stays.
  const pair = (targetId: string, sourceId: string) => ({ target_id: targetId, source_id: sourceId });
  return {
    async previewMerge(targetId: string, sourceId: string): Promise<MergePreview> {
      // No choices are sent here, so each `choice` in the preview is the server's own proposal.
      const body = { ...pair(targetId, sourceId), field_choices: {} };
      return server.ask({ path: '/api/v1/customers/merge/preview', body, read: readPreview });
    },
    async merge(
      { target, source }: MergePreview,
      choices: ReadonlyMap<string, MergeSide>,
      id: string,
    ): Promise<void> {
      // Only what is taken from the source is sent. If `name` was set to `source` and `notes` to
      // `target`, the body has `{ name: 'source' }` and says nothing of `notes`.
      const fromSource = [...choices].filter(([, side]) => side === 'source');
      const body = { ...pair(target.id, source.id), field_choices: Object.fromEntries(fromSource) };
      await server.act({
        id,
        path: '/api/v1/customers/merge',
        body,
        // The target is the record that remains, so the answer has to carry its id and not that of
        // the source.
        read: (answer) => isAbout(target.id, answer),
        // Counts which of the two are still neither merged nor deleted: 2 before the merge, 1 once
        // the source has been merged and that has been synced. Fewer than 2 is also the result if
        // either was deleted or is not on this device.
        isDone: async (read) => {
          const both = sql`${customers} WHERE id IN ${[target.id, source.id]}`;
          return (await countRows(read, sql`${both} AND merged_into_id IS NULL AND deleted_at IS NULL`)) < 2;
        },
      });
    },
    async anonymise(customerId: string, reason: string, confirmation: string, id: string): Promise<void> {
      const body = { reason: reason.trim(), confirmation: confirmation.trim() };
      await server.act({
        id,
        path: url`/api/v1/customers/${customerId}/anonymize`,
        body,
        read: (answer) => isAbout(customerId, answer),
        // Done when no row of this customer is left without a date of anonymising. A customer who
        // is not on this device gives 0 as well.
        isDone: async (read) =>
          (await countRows(read, sql`${customers} WHERE id = ${customerId} AND anonymized_at IS NULL`)) === 0,
      });
    },
    async statement(customerId: string, { from, to }: Period): Promise<Statement> {
      const path = url`/api/v1/customers/${customerId}/statement`;
      return server.ask({ path, query: { from, to }, read: readStatement });
    },
  };
}

/**
 * Throws if the answer tells of another customer than the one that was asked about. No answer at
 * all (undefined) passes, since there is nothing to compare.
 */
function isAbout(customerId: string, answer: unknown): void {
  if (answer !== undefined && dataIn(answer).id !== customerId)
    throw new InvalidAnswerError('another customer');
}

/**
 * Both customers are required, as a merge could not be shown without them. The rest may be
 * missing: counts become 0, lists become empty, and a warning without a code in text is dropped.
 */
function readPreview(answer: unknown): MergePreview {
  const { target, source, fields, counts, warnings, result } = asObject(answer);
  if (!target || !source) throw new InvalidAnswerError('expected two customers');
  const count = objectOf(counts);
  return {
    target: readCustomer(target),
    source: readCustomer(source),
    fields: objectsOf(fields).map(({ field, choice, ...values }) => ({
      field: textOf(field) ?? '',
      values: { target: written(values.target), source: written(values.source) },
      choice: choice === 'source' ? 'source' : 'target',
    })),
    caseCount: numberOf(count.cases),
    paymentCount: numberOf(count.payments),
    warnings: objectsOf(warnings).flatMap(({ code }) => textOf(code) ?? []),
    tags: textsOf(objectOf(result).tags),
  };
}

/**
 * The flags hold only for a literal `true`; a 1 or a `'true'` counts as false. If the list of
 * phones gives no number, the primary one stands in for it, and without that the list is empty,
 * because `flat` removes the inner `[]`.
 */
function readCustomer(value: unknown): DescribedCustomer {
  const customer = objectOf(value);
  const phones = objectsOf(customer.phones).flatMap(({ phone }) => textOf(phone) ?? []);
  return {
    id: textOf(customer.id) ?? '',
    name: textOf(customer.name) ?? '',
    phones: phones.length > 0 ? phones : [textOf(customer.primary_phone) ?? []].flat(),
    notes: textOf(customer.notes),
    tags: textsOf(customer.tags),
    isVip: customer.is_vip === true,
    isBlacklisted: customer.is_blacklisted === true,
    blacklistReason: textOf(customer.blacklist_reason),
    paysLate: customer.pays_late === true,
    marketingConsent: customer.marketing_consent === true,
  };
}

/**
 * The balances and totals are taken as the server gives them and are not added up again from the
 * entries. A missing amount is 0, a missing date an empty text.
 */
function readStatement(answer: unknown): Statement {
  const data = dataIn(answer);
  return {
    from: textOf(data.from) ?? '',
    to: textOf(data.to) ?? '',
    openingBalance: numberOf(data.opening_balance),
    entries: objectsOf(data.entries).map((entry) => ({
      date: textOf(entry.date) ?? '',
      kind: textOf(entry.kind) ?? '',
      reference: textOf(entry.reference),
      cycle: numberOf(entry.cycle),
      pending: entry.pending === true,
      debit: numberOf(entry.debit),
      credit: numberOf(entry.credit),
      balance: numberOf(entry.balance),
    })),
    totalDebit: numberOf(data.total_debit),
    totalCredit: numberOf(data.total_credit),
    closingBalance: numberOf(data.closing_balance),
  };
}

// The server may leave out empty values.

const numberOf = (value: unknown): number => wholeOf(value) ?? 0;
/**
 * Tests for null and undefined rather than for a falsy value, so 0 becomes `0` and false becomes
 * `false` instead of an empty text.
 */
const written = (value: unknown): string => (value === null || value === undefined ? '' : String(value));
