import type { Container } from '#core/providers/index.ts';
import { ChangedMeanwhile, type Seen } from './changed-meanwhile.ts';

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
      if (!(error instanceof ChangedMeanwhile)) throw error;
      const { askAgain } = await import('./ask-again.tsx');
      if (!(await askAgain(container, error.facts))) return false;
      seen = { ...seen, ...Object.fromEntries(error.facts.map(({ field, standing }) => [field, standing])) };
    }
  }
}
