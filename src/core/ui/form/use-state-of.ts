import { useState } from 'react';

/**
 * Like `useState`, but for a state that belongs to an `owner`. With another owner it starts again, and late changes for the
 * old one are ignored.
 *
 *     const [values, setValues] = useStateOf(role.id, () => role.rights);
 */
export function useStateOf<S>(owner: unknown, begin: () => S) {
  const [held, hold] = useState(() => ({ owner, state: begin() }));
  const own = held.owner === owner ? held : { owner, state: begin() };
  if (own !== held) hold(own);
  const set = (next: (latest: S) => S) =>
    hold((latest) => {
      if (latest.owner !== owner) return latest;
      const state = next(latest.state);
      return Object.is(state, latest.state) ? latest : { owner, state };
    });
  return [own.state, set] as const;
}
