import { expect, it } from 'vitest';
import type { DeviceUser } from './device-user.ts';
import { idleMinutes } from './idle-lock.ts';

const withPin = { pinVerifier: 'made' };

it.each<[string, Partial<DeviceUser>, shop: number, minutes: number]>([
  ['the shop decides', withPin, 10, 10],
  ['a member may want it sooner', { ...withPin, autoLockMinutes: 5 }, 10, 5],
  ['but not later', { ...withPin, autoLockMinutes: 15 }, 10, 10],
  ['nor never', { ...withPin, autoLockMinutes: 0 }, 10, 10],
  ['a member may want it where the shop does not', { ...withPin, autoLockMinutes: 3 }, 0, 3],
  ['nobody wants it', withPin, 0, 0],
  ['nobody is locked out for good', {}, 10, 0],
  ['not by a PIN that was turned off either', { ...withPin, pinDisabled: true }, 10, 0],
  ['a finger unlocks too', { biometricEnabled: true }, 10, 10],
])('%s', (_name, member, shop, minutes) => {
  expect(idleMinutes(member as DeviceUser, shop)).toBe(minutes);
});
