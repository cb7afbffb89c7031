import { useEffect, useEffectEvent } from 'react';
import type { AnyForm } from './use-form.ts';

/** Goes to the first field that has to be corrected, with its message in sight, after each try to save the form. */
export function useProblemFocus({ tries, busy }: AnyForm, find: () => HTMLElement | null | undefined): void {
  const focus = useEffectEvent(() => focusFirstProblem(find()));
  useEffect(() => {
    if (tries > 0 && !busy) focus();
  }, [tries, busy]);
}

/** A field marks itself with `aria-invalid`; several controls that answer one question do so as a whole. */
export function focusFirstProblem(form: HTMLElement | null | undefined): void {
  const marked = form?.querySelector<HTMLElement>('[aria-invalid=true]');
  const focusable = 'input, textarea, button, [tabindex]';
  const field = marked?.matches(focusable) ? marked : marked?.querySelector<HTMLElement>(focusable);
  field?.focus({ preventScroll: true });
  marked?.scrollIntoView({ block: 'nearest' });
}
