/** Whether a touch screen would show its keyboard if this element got the focus. */
export function bringsUpKeyboard(element: Element | null): boolean {
  return matchMedia('(pointer: coarse)').matches && element?.matches('input, textarea') === true;
}
