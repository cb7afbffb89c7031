import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { isOutOfReach } from '#core/api/api-error.ts';
import { whoAmI } from '#core/api/who-am-i.ts';
import type { Ref } from '#core/providers/index.ts';
import { authApiProvider } from './auth-api.ts';
import { sessionActionsProvider } from './session-controller.ts';

/** Whether the server answers. Ask before steps that cannot be undone without it. */
export async function canReachServer(ref: Pick<Ref, 'read'>): Promise<boolean> {
  const asked = ref.read(apiClientProvider).call({ ...whoAmI, timeout: 3000 });
  return asked.then(
    () => true,
    (error) => !isOutOfReach(error),
  );
}

/** Signs the member out of this device, and tells the server if it can be reached. */
export async function signOutOfDevice(ref: Pick<Ref, 'read'>): Promise<void> {
  await ref.read(authApiProvider).logout();
  await ref.read(sessionActionsProvider).signOut('none');
}
