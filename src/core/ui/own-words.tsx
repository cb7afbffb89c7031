import type { ReactNode } from 'react';

/**
 * Words in the direction of their own language: in the Arabic app, the full stop of a French sentence stays at its end.
 * What the app has put together of several pieces runs as the page does.
 */
export function ownWords(text: ReactNode, shown = text): ReactNode {
  const isOnePiece = typeof text === 'string' && /\p{L}/u.test(text) && !/[\u2066-\u2069]/.test(text);
  return isOnePiece ? <bdi>{shown}</bdi> : shown;
}
