import { currentSessionProvider } from '#core/auth/session.ts';
import { type Ref, type StateProvider, service, state } from '#core/providers/index.ts';

/** The signed-in member and their shop. */
const memberProvider = service('signedInMember', (ref) => {
  const session = ref.watch(currentSessionProvider);
  return session && [session.tenant.id, session.user.id];
});

/**
 * A `state` that starts again with `initial` when another member takes over. Use it for everything that somebody chooses on a
 * screen.
 *
 *     export const activeCaseLayoutProvider = memberState<'list' | 'board'>('activeCaseLayout', () => 'list');
 */
export function memberState<V>(
  name: string,
  initial: (ref: Ref) => V,
  options: Parameters<typeof state>[2] = {},
): StateProvider<V> {
  return state(
    name,
    (ref) => {
      ref.watch(memberProvider);
      return initial(ref);
    },
    options,
  );
}
