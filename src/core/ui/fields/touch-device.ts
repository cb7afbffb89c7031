/** Whether the device is used by touch. Such devices use their own pickers, and the camera as a scanner. */
export function isTouchDevice(): boolean {
  return matchMedia('(pointer: coarse)').matches;
}

/** Whether giving this element the focus would open the on-screen keyboard. */
export function bringsUpKeyboard(element: Element | null): boolean {
  return isTouchDevice() && element?.matches('input, textarea') === true;
}
