import { useState } from 'react';

/**
 * A value that a form chooses by itself: the first one available. It stays even if something else arrives later, because the
 * user has seen it and is about to save it.
 *
 *     const method = useSuggested(methods[0]);
 *     const form = useForm({ method, amount: undefined as TypedNumber }, …);
 */
export function useSuggested<T extends string | number | object>(value: T | undefined): T | undefined {
  const [first, keep] = useState(value);
  if (first === undefined && value !== undefined) keep(value);
  return first ?? value;
}
