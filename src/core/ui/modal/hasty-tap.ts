import { useState } from 'react';

export const DOUBLE_TAP_MS = 500;

/** Recognises the second tap of a double tap on the button that opened this, which lands outside and would close it. */
export function useHastyTap(): (closing: { reason: string; event: Event }) => boolean {
  const [openedAt] = useState(() => performance.now());
  // The time at which the finger touched the screen, as slow phones report it late.
  return ({ reason, event }) => reason === 'outside-press' && event.timeStamp - openedAt < DOUBLE_TAP_MS;
}
