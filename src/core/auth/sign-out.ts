import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { isOutOfReach } from '#core/api/api-error.ts';
import { isJsonObject } from '#core/data/json.ts';
import { asObject, required } from '#core/data/json-fields.ts';
import type { Ref } from '#core/providers/index.ts';
import { authApiProvider } from './auth-api.ts';
import { sessionActionsProvider } from './session-controller.ts';

/** Whether the server answers. Ask before steps that cannot be undone without it. */
export async function canReachServer(ref: Pick<Ref, 'read'>): Promise<boolean> {
  const question = { path: '/api/v1/me', once: true, timeout: 3000, read: isMember };
  const asked = ref.read(apiClientProvider).call(question);
  return asked.then(
    () => true,
    (error) => !isOutOfReach(error),
  );
}

function isMember(value: unknown): void {
  const answer = asObject(value);
  required(isJsonObject(answer.data) ? answer.data : answer, 'user', 'object');
}

/** Signs the member out of this device, and tells the server if it can be reached. */
export async function signOutOfDevice(ref: Pick<Ref, 'read'>): Promise<void> {
  await ref.read(authApiProvider).logout();
  await ref.read(sessionActionsProvider).signOut('none');
}
