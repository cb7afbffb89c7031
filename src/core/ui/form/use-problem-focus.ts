import { useEffect, useRef } from 'react';
import type { AnyForm } from './any-form.ts';

/**
 * Goes to the first field that has to be corrected, with its message in sight, after each try to save the form. `show` may
 * have to bring its part of the form up first, which takes until the next time that it is drawn: it returns true then.
 */
export function useProblemFocus(
  { tries, busy }: AnyForm,
  find: () => HTMLElement | null | undefined,
  show: (field: HTMLElement) => boolean = () => false,
): void {
  const isDue = useRef(false);
  useEffect(() => {
    isDue.current = tries > 0 && !busy;
  }, [tries, busy]);
  useEffect(() => {
    if (!isDue.current) return;
    const marked = find()?.querySelector<HTMLElement>('[aria-invalid=true]');
    isDue.current = marked ? show(marked) : false;
    if (marked && !isDue.current) focusProblem(marked);
  });
}

/** A field marks itself with `aria-invalid`; several controls that answer one question do so as a whole. */
function focusProblem(marked: HTMLElement): void {
  const focusable = 'input, textarea, button, [tabindex]';
  const field = marked.matches(focusable) ? marked : marked.querySelector<HTMLElement>(focusable);
  field?.focus({ preventScroll: true });
  marked.scrollIntoView({ block: 'nearest' });
}
