/*
 * Turns a form problem into a sentence in the user's language. Its numbers and amounts become
 * formatted strings first, because the text only has them filled in.
 */
import { useText } from '#core/l10n/language.ts';
import type { Text } from '#core/l10n/text.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import type { ProblemText } from './form-problems.ts';

/** Puts a problem into words, with numbers and amounts formatted for the user. */
export function useProblemText(): (problem: Text | ProblemText) => string {
  const t = useText();
  const format = useFormats();
  return (problem) => {
    if (!('text' in problem)) return t(problem);
    const { text, values, numbers = {}, amounts = {} } = problem;
    // Later spreads win: a name in both `values` and `amounts` shows the formatted amount.
    return t(text, { ...values, ...written(numbers, format.quantity), ...written(amounts, format.money) });
  };
}

function written(numbers: Readonly<Record<string, number>>, write: (value: number) => string) {
  return Object.fromEntries(Object.entries(numbers).map(([name, value]) => [name, write(value)]));
}
