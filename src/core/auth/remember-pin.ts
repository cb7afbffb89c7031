import type { Ref } from '#core/providers/index.ts';
import { newPinVerifier } from './device-user.ts';
import { deviceUserListProvider } from './device-users.ts';
import { credentialHasherProvider } from './verifier/credential-hasher-provider.ts';

/** Has this device know a PIN that the server has taken. `changedHere`: it replaces the one before. */
export async function rememberPin(
  ref: Pick<Ref, 'read'>,
  userId: string,
  pin: string,
  changedHere = false,
): Promise<void> {
  const verifier = await ref.read(credentialHasherProvider).makeVerifier(pin);
  await ref.read(deviceUserListProvider).update(userId, newPinVerifier(verifier, changedHere));
}
