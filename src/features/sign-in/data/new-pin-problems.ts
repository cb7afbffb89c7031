/*
 * Checks a new PIN and then its repetition, and reports one error at a time.
 */
import { pinProblem } from '#core/auth/pin-rules.ts';
import { pinForm } from '#core/auth/texts.ts';
import type { Problems } from '#core/ui/form/form-problems.ts';
import { pinsDiffer, pinTooSimple } from '../texts.ts';

interface NewPin {
  readonly pin: string;
  readonly pinConfirmation: string;
}

/** The errors of a new PIN and its repetition. */
export function newPinProblems({ pin, pinConfirmation }: NewPin): Problems<NewPin> {
  // The repetition is compared only once the PIN itself is acceptable. The keys below must match
  // the names that pinProblem returns, so 'simple' gives pinTooSimple.
  const problem = pinProblem(pin);
  if (problem) return { pin: { form: pinForm, simple: pinTooSimple }[problem] };
  return pinConfirmation === pin ? {} : { pinConfirmation: pinsDiffer };
}
