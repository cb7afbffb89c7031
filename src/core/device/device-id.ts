import { toHex } from '#core/data/hex.ts';
import { isValidId, newId } from '#core/data/new-id.ts';
import { once } from '#core/data/once.ts';
import { service } from '#core/providers/index.ts';
import { secureStoreProvider } from './capabilities.ts';

/** Returns this device's id, which stays the same while the app is installed: `await container.read(deviceIdProvider)()`. */
export const deviceIdProvider = madeOnce('deviceId', 'tvx.device.id', isValidId, newId);

/** Proves to the server that a sign-in comes from this device. Unlike the device's id, other members cannot read it. */
export const deviceKeyProvider = madeOnce(
  'deviceKey',
  'tvx.device.key',
  (key) => key !== '',
  () => toHex(crypto.getRandomValues(new Uint8Array(32))),
);

function madeOnce(name: string, key: string, isSound: (stored: string) => boolean, make: () => string) {
  return service(name, (ref) => {
    const store = ref.read(secureStoreProvider);
    return once(async () => {
      const stored = await store.read(key);
      if (stored !== undefined && isSound(stored)) return stored;
      const made = make();
      await store.write(key, made);
      return made;
    });
  });
}
