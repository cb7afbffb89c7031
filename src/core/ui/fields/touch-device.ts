/** Whether this device is worked with fingers: they get its own pickers, and its camera in place of a scanner. */
export function isTouchDevice(): boolean {
  return matchMedia('(pointer: coarse)').matches;
}

/** Whether a touch screen would show its keyboard if this element got the focus. */
export function bringsUpKeyboard(element: Element | null): boolean {
  return isTouchDevice() && element?.matches('input, textarea') === true;
}
