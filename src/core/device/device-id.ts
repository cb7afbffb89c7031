import { isValidId, newId } from '#core/data/new-id.ts';
import { once } from '#core/data/once.ts';
import { service } from '#core/providers/index.ts';
import { secureStoreProvider } from './capabilities.ts';

const KEY = 'tvx.device.id';

/** Gives this device's id, the same for as long as the app stays installed: `await container.read(deviceIdProvider)()`. */
export const deviceIdProvider = service('deviceId', (ref) => {
  const store = ref.read(secureStoreProvider);
  return once(async () => {
    const stored = await store.read(KEY);
    if (stored && isValidId(stored)) return stored;
    const made = newId();
    await store.write(KEY, made);
    return made;
  });
});
