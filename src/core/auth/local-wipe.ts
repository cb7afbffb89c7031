import { type Ref, state } from '#core/providers/index.ts';
import { sessionStoresProvider } from './session-stores.ts';

export type LocalWipeReason = 'device_revoked' | 'other_shop';

/** Why this device's data are about to be erased, while that waits for the user's word. */
export const localWipeProvider = state<{ readonly reason?: LocalWipeReason; readonly done?: boolean }>(
  'localWipe',
  () => ({}),
);

/** Has the app ask for this device's data to be erased, now and after every restart. */
export async function requestWipe(ref: Pick<Ref, 'read' | 'set'>, reason: LocalWipeReason): Promise<void> {
  ref.set(localWipeProvider, { reason });
  await ref.read(sessionStoresProvider).writeWipe(reason);
}
