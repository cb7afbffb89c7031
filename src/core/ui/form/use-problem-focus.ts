import { useEffect, useRef } from 'react';
import type { AnyForm } from './any-form.ts';

/**
 * After each try to save, moves to the first field that has to be corrected, with its message visible. `show` makes the
 * field's part of the form visible, and returns true if that has to be drawn first.
 */
export function useProblemFocus(
  { tries, busy, failure }: AnyForm,
  find: () => HTMLElement | null | undefined,
  show: (field: HTMLElement) => boolean = () => false,
): void {
  const isDue = useRef(false);
  // biome-ignore lint/correctness/useExhaustiveDependencies: what is refused at once is drawn after the try
  useEffect(() => {
    isDue.current = tries > 0 && !busy;
  }, [tries, busy, failure]);
  useEffect(() => {
    if (!isDue.current) return;
    const marked = find()?.querySelector<HTMLElement>('[aria-invalid=true]');
    isDue.current = marked ? show(marked) : false;
    if (marked && !isDue.current) focusProblem(marked);
  });
}

/** A field marks itself with `aria-invalid`. Several controls that answer one question are marked as a group. */
function focusProblem(marked: HTMLElement): void {
  const focusable = 'input, textarea, button, [tabindex]';
  const field = marked.matches(focusable) ? marked : marked.querySelector<HTMLElement>(focusable);
  field?.focus({ preventScroll: true });
  marked.scrollIntoView({ block: 'nearest' });
}
