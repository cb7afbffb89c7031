import type { ReactNode } from 'react';

/**
 * Sets a text in the direction of its own language. In the Arabic app, the full stop of a French sentence then stays at its
 * end. Texts that the app has joined from several pieces follow the page's direction.
 */
export function ownWords(text: ReactNode, shown = text): ReactNode {
  const isOnePiece = typeof text === 'string' && /\p{L}/u.test(text) && !/[\u2066-\u2069]/.test(text);
  return isOnePiece ? <bdi>{shown}</bdi> : shown;
}
