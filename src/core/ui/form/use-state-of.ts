import { useState } from 'react';

/**
 * `useState` for what belongs to one thing: with another `owner` it begins anew, and what still comes in for the former one
 * changes nothing.
 *
 *     const [values, setValues] = useStateOf(role.id, () => role.rights);
 */
export function useStateOf<S>(owner: unknown, begin: () => S) {
  const [held, hold] = useState(() => ({ owner, state: begin() }));
  const own = held.owner === owner ? held : { owner, state: begin() };
  if (own !== held) hold(own);
  const set = (next: (latest: S) => S) =>
    hold((latest) => (latest.owner === owner ? { owner, state: next(latest.state) } : latest));
  return [own.state, set] as const;
}
