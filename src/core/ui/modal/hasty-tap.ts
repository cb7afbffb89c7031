import { useState } from 'react';

export const DOUBLE_TAP_MS = 500;

/** Tells the second tap of a hasty finger on the button that opened this, which lands beside it. */
export function useHastyTap(): (closing: { reason: string; event: Event }) => boolean {
  const [openedAt] = useState(() => performance.now());
  // By when the finger came down: a slow phone gets to know of it late.
  return ({ reason, event }) => reason === 'outside-press' && event.timeStamp - openedAt < DOUBLE_TAP_MS;
}
