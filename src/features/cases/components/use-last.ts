import { useState } from 'react';

/**
 * Keeps the last answer of a search until the next one arrives, so that nothing flickers or jumps while somebody
 * types.
 */
export function useLast<T>(found: T | undefined): T | undefined {
  const [last, setLast] = useState(found);
  if (found !== undefined && found !== last) setLast(found);
  return found ?? last;
}
