import { type Ref, state } from '#core/providers/index.ts';
import { sessionStoresProvider } from './session-stores.ts';

/** The data of a `deleted_shop` are those of another shop, too. Nobody can send them any more. */
export type LocalWipeReason = 'device_revoked' | 'other_shop' | 'deleted_shop';

/** Whether a signed-in member is asked, because the device still holds the data of another shop. */
export function concernsOtherShop(
  reason: LocalWipeReason | undefined,
): reason is Exclude<LocalWipeReason, 'device_revoked'> {
  return reason === 'other_shop' || reason === 'deleted_shop';
}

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
