import { biometricsProvider } from '#core/device/capabilities.ts';
import { type Ref, service } from '#core/providers/index.ts';
import { setting } from '#core/shop/tenant-settings.ts';
import { setLocked } from './app-lock.ts';
import { deviceUsersProvider, findDeviceUser } from './device-users.ts';
import { currentSessionProvider } from './session.ts';

export const allowBiometricSetting = setting('security.allow_biometric', true);

/** The member who may unlock the app with a fingerprint or face: the signed-in one, if they and the shop allow it. */
export const biometricMemberProvider = service('biometricMember', (ref): string | undefined => {
  const session = ref.watch(currentSessionProvider);
  const member = findDeviceUser(ref.watch(deviceUsersProvider), session?.user.id ?? '');
  const isAllowed = ref.watch(allowBiometricSetting);
  return ref.watch(biometricsProvider) && isAllowed && member?.biometricEnabled ? member.user.id : undefined;
});

/** Unlocks the app when the device recognises its user. Otherwise nothing happens. */
export async function unlockWithBiometrics(ref: Pick<Ref, 'read' | 'set'>, reason: string): Promise<void> {
  const passed = await ref
    .read(biometricsProvider)
    ?.authenticate(reason)
    .catch(() => false);
  if (passed) await setLocked(ref, false);
}
