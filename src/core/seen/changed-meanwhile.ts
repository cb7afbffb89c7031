import { sameValue } from '#core/data/same-value.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';

/** The values that a screen showed when its user decided, by field: `{ total: 500000 }`. */
export type Seen = Readonly<Record<string, unknown>>;

/** A value that somebody decided on, and what it is now. */
export interface ChangedFact {
  readonly field: string;
  /** The table that the field belongs to; undefined for a sum that is in no table. */
  readonly table?: string | undefined;
  readonly seen: unknown;
  readonly standing: unknown;
}

/** The values that somebody decided on have changed. `decidedOn` asks them again. */
export class ChangedMeanwhile extends ExplainedError {
  override name = 'ChangedMeanwhile';
  readonly facts: readonly ChangedFact[];

  constructor(facts: readonly ChangedFact[]) {
    super(`ChangedMeanwhile(${facts.map(({ field }) => field).join(', ')})`, 'errors.conflict');
    this.facts = facts;
  }
}

interface Decision {
  readonly table?: string | undefined;
  /** The values that the decision sets. Where a colleague has already set the same ones, there is nothing to ask. */
  readonly given?: Seen;
}

/** The fields whose values differ from what somebody saw. */
export function changedFacts(
  seen: Seen,
  standing: Seen,
  { table, given = {} }: Decision = {},
): ChangedFact[] {
  return Object.entries(seen)
    .filter(([field, value]) => value !== undefined && !sameValue(value, standing[field]))
    .filter(([field]) => !(field in given && sameValue(given[field], standing[field])))
    .map(([field, value]) => ({ field, table, seen: value, standing: standing[field] }));
}

/**
 * Throws `ChangedMeanwhile` if somebody decided on values that have changed since. Only needed for sums that are in no row:
 * for rows, the `SyncWriter` compares by itself, as in `tx.update(quotes, id, answer, { seen: { total } })`.
 *
 *     requireAsSeen(seen, { balance: repair.balance });
 */
export function requireAsSeen(seen: Seen, standing: Seen, decision?: Decision): void {
  const facts = changedFacts(seen, standing, decision);
  if (facts.length > 0) throw new ChangedMeanwhile(facts);
}
