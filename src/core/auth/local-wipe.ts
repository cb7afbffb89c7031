import { type Ref, state } from '#core/providers/index.ts';
import { sessionStoresProvider } from './session-stores.ts';

export type LocalWipeReason = 'device_revoked' | 'other_shop';

/** Why this device's data should be erased, until the user has confirmed it. */
export const localWipeProvider = state<{ readonly reason?: LocalWipeReason; readonly done?: boolean }>(
  'localWipe',
  () => ({}),
);

/** Has the app ask whether to erase this device's data, now and after every restart. */
export async function requestWipe(ref: Pick<Ref, 'read' | 'set'>, reason: LocalWipeReason): Promise<void> {
  ref.set(localWipeProvider, { reason });
  await ref.read(sessionStoresProvider).writeWipe(reason);
}
