import { useState } from 'react';

/**
 * What a form chooses or fills in by itself: the first value that there is. It stays, whatever else arrives: somebody has
 * seen it, and is about to save it.
 *
 *     const method = useSuggested(methods[0]);
 *     const form = useForm({ method, amount: undefined as TypedNumber }, …);
 */
export function useSuggested<T extends string | number>(value: T | undefined): T | undefined {
  const [first, keep] = useState(value);
  if (first === undefined && value !== undefined) keep(value);
  return first ?? value;
}
