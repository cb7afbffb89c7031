import type { Ref } from '#core/providers/index.ts';
import { deviceClockProvider } from '#core/time/clock.ts';
import { HOUR } from '#core/time/durations.ts';
import { type DeviceUser, pinAccepted, pinRefused, pinTurnedOff } from './device-user.ts';
import { deviceUserListProvider, findDeviceUser } from './device-users.ts';
import { afterWrongPins } from './pin-rules.ts';
import { credentialHasherProvider } from './verifier/credential-hasher-provider.ts';

/** The result of checking a PIN. `off`: it works again only after signing in with the password. */
export type PinResult =
  'accepted' | 'off' | { readonly lockedUntil: number } | { readonly attemptsLeft: number };

/** A longer pause can only come from a clock that was ahead when the pause began, so it is ignored. */
const LONGEST_PAUSE = HOUR;

/** What keeps a member from entering a PIN at all. */
export function pinHold(member: DeviceUser | undefined, now: number): PinResult | undefined {
  if (member?.pinDisabled) return 'off';
  const { lockedUntil = 0 } = member ?? {};
  return lockedUntil > now && lockedUntil <= now + LONGEST_PAUSE ? { lockedUntil } : undefined;
}

/** Checks a PIN offline; undefined if this device does not know the member's PIN. */
export async function checkPin(
  ref: Pick<Ref, 'read'>,
  userId: string,
  pin: string,
): Promise<PinResult | undefined> {
  const users = ref.read(deviceUserListProvider);
  const now = ref.read(deviceClockProvider)();
  const member = findDeviceUser(await users.load(), userId);
  const hold = pinHold(member, now);
  if (hold || !member?.pinVerifier) return hold;
  if (await ref.read(credentialHasherProvider).check(pin, member.pinVerifier)) {
    await users.noteProof(userId, pinAccepted(now));
    return 'accepted';
  }
  const failures = member.pinFailures + 1;
  const result = afterWrongPins(failures);
  if (result === 'off') {
    await users.noteProof(userId, pinTurnedOff);
    return 'off';
  }
  const lockedUntil = 'lockedFor' in result ? now + result.lockedFor * 1000 : undefined;
  await users.noteProof(userId, pinRefused(failures, lockedUntil));
  return 'attemptsLeft' in result ? result : { lockedUntil: lockedUntil! };
}
