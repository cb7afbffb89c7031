import { toHex } from '#core/data/hex.ts';
import { isValidId, newId } from '#core/data/new-id.ts';
import { once } from '#core/data/once.ts';
import { service } from '#core/providers/index.ts';
import { secureStoreProvider } from './capabilities.ts';

/** Gives this device's id, the same for as long as the app stays installed: `await container.read(deviceIdProvider)()`. */
export const deviceIdProvider = madeOnce('deviceId', 'tvx.device.id', isValidId, newId);

/** Shows the server that a sign-in comes from this device: everybody of the shop can read its id, and nobody this. */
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
