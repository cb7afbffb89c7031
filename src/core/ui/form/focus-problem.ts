/** Puts the focus on the first field that is marked as wrong, with its message in sight. */
export function focusFirstProblem(form: HTMLElement | null): void {
  const marked = form?.querySelector<HTMLElement>('[aria-invalid=true]');
  const focusable = 'input, textarea, button, [tabindex]';
  // Several controls that answer one question are marked as a whole.
  const field = marked?.matches(focusable) ? marked : marked?.querySelector<HTMLElement>(focusable);
  field?.focus({ preventScroll: true });
  marked?.scrollIntoView({ block: 'nearest' });
}
