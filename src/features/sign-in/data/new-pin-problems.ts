import { pinProblem } from '#core/auth/pin-rules.ts';
import { pinForm } from '#core/auth/texts.ts';
import type { Problems } from '#core/ui/form/form-problems.ts';
import { pinsDiffer, pinTooSimple } from '../texts.ts';

interface NewPin {
  readonly pin: string;
  readonly pinConfirmation: string;
}

/** What keeps a new PIN that is typed twice from being taken. */
export function newPinProblems({ pin, pinConfirmation }: NewPin): Problems<NewPin> {
  const problem = pinProblem(pin);
  if (problem) return { pin: { form: pinForm, simple: pinTooSimple }[problem] };
  return pinConfirmation === pin ? {} : { pinConfirmation: pinsDiffer };
}
