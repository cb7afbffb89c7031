import { currentSessionProvider } from '#core/auth/session.ts';
import { type Ref, type StateProvider, service, state } from '#core/providers/index.ts';

/** Who is signed in, to which shop. */
const memberProvider = service('signedInMember', (ref) => {
  const session = ref.watch(currentSessionProvider);
  return session && [session.tenant.id, session.user.id];
});

/**
 * A `state` that ends with the member: whoever takes over the device begins with `initial`. Whatever somebody chooses on a
 * screen is one.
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
