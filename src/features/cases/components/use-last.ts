import { useState } from 'react';

/** What was found last, until the next search has its answer: nothing flickers or jumps while one types. */
export function useLast<T>(found: T | undefined): T | undefined {
  const [last, setLast] = useState(found);
  if (found !== undefined && found !== last) setLast(found);
  return found ?? last;
}
