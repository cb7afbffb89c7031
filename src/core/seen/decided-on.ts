import { ApiError } from '#core/api/api-error.ts';
import { objectOf } from '#core/data/json-values.ts';
import type { Container } from '#core/providers/index.ts';
import { type ChangedFact, ChangedMeanwhile, changedFacts, type Seen } from './changed-meanwhile.ts';

/**
 * Does what somebody decided on what the screen showed them. Where that has changed meanwhile they are asked once more, with
 * how it was and how it is; `false` when they would rather leave it, as `save` of a form has it.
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

/** What has changed, as this device found it, or as the server told it of something that only that does. */
function factsOf(error: unknown, seen: Seen): readonly ChangedFact[] {
  if (error instanceof ChangedMeanwhile) return error.facts;
  const isConflict = error instanceof ApiError && error.code === 'version_conflict';
  return isConflict ? changedFacts(seen, { ...seen, ...objectOf(error.body?.meta.standing) }) : [];
}
