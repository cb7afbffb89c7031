import { sameValue } from '#core/data/same-value.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';

/** What a screen showed when its user decided, by field: `{ total: 500000 }`. */
export type Seen = Readonly<Record<string, unknown>>;

/** A field that somebody decided on, and what stands there by now. */
export interface ChangedFact {
  readonly field: string;
  /** The name of the table whose field it is; nothing for a sum that stands in none. */
  readonly table?: string | undefined;
  readonly seen: unknown;
  readonly standing: unknown;
}

/** Something was decided on what is no longer so. `decidedOn` asks its author again. */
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
  /** What somebody makes of the fields. Where a colleague has done the same there is nothing to ask. */
  readonly given?: Seen;
}

/** The fields that stand otherwise than somebody saw them. What nobody looked at is left out. */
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
 * Lets nobody agree to something else than they saw. For a sum that stands in no row; for a row, the `SyncWriter` asks by
 * itself: `tx.update(quotes, id, answer, { seen: { total } })`.
 *
 *     requireAsSeen(seen, { balance: repair.balance });
 */
export function requireAsSeen(seen: Seen, standing: Seen, decision?: Decision): void {
  const facts = changedFacts(seen, standing, decision);
  if (facts.length > 0) throw new ChangedMeanwhile(facts);
}
