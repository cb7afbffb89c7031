import type { Ref } from '#core/providers/index.ts';
import { type ChangedHere, secretChanged } from './device-user.ts';
import { deviceUserListProvider } from './device-users.ts';
import { credentialHasherProvider } from './verifier/credential-hasher-provider.ts';

/** Stores a PIN that the member has chosen on this device. */
export async function rememberPin(
  ref: Pick<Ref, 'read'>,
  userId: string,
  pin: string,
  changed: ChangedHere,
): Promise<void> {
  const pinVerifier = await ref.read(credentialHasherProvider).makeVerifier(pin);
  await ref.read(deviceUserListProvider).update(userId, secretChanged({ pinVerifier }, changed));
}
