import { ApiError } from '#core/api/api-error.ts';
import { objectOf } from '#core/data/json-values.ts';
import type { Container } from '#core/providers/index.ts';
import { type ChangedFact, ChangedMeanwhile, changedFacts, type Seen } from './changed-meanwhile.ts';

/**
 * Carries out a decision that was based on values on the screen. If these have changed since, the user sees the old and new
 * ones and is asked again. Returns `false` if they no longer want it, which is what a form's `save` expects.
 *
 *     save: (answer) =>
 *       decidedOn(container, { total: quote.total }, (seen) =>
 *         writer.transaction(answerQuote, { ...answer, quoteId: quote.id, seen }),
 *       ),
 */
export async function decidedOn<S extends Seen, T>(
  container: Container,
  shown: S,
  act: (seen: S) => Promise<T>,
): Promise<T | false> {
  for (let seen = shown; ; ) {
    try {
      return await act(seen);
    } catch (error) {
      const facts = factsOf(error, seen);
      if (facts.length === 0) throw error;
      const { askAgain } = await import('./ask-again.tsx');
      if (!(await askAgain(container, facts))) return false;
      seen = { ...seen, ...Object.fromEntries(facts.map(({ field, standing }) => [field, standing])) };
    }
  }
}

/** The values that have changed, as found by this device, or by the server for things that only the server can do. */
function factsOf(error: unknown, seen: Seen): readonly ChangedFact[] {
  if (error instanceof ChangedMeanwhile) return error.facts;
  const isConflict = error instanceof ApiError && error.code === 'version_conflict';
  return isConflict ? changedFacts(seen, { ...seen, ...objectOf(error.body?.meta.standing) }) : [];
}
