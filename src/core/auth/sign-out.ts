import type { Ref } from '#core/providers/index.ts';
import { authApiProvider } from './auth-api.ts';
import { sessionActionsProvider } from './session-controller.ts';

/** Signs the member out of this device, and tells the server where it can be reached. */
export async function signOutOfDevice(ref: Pick<Ref, 'read'>): Promise<void> {
  await ref.read(authApiProvider).logout();
  await ref.read(sessionActionsProvider).signOut('none');
}
