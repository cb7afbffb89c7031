import { preferencesStoreProvider } from '#core/device/capabilities.ts';
import { type Container, state } from '#core/providers/index.ts';

const preference = 'tvx.shortcuts.single_key';

/** Whether single letters are shortcuts. People who dictate text can turn them off. */
export const singleKeyShortcutsProvider = state(
  'singleKeyShortcuts',
  (ref) => ref.read(preferencesStoreProvider).read(preference) !== 'false',
);

export async function setSingleKeyShortcuts(container: Container, on: boolean): Promise<void> {
  container.set(singleKeyShortcutsProvider, on);
  await container.read(preferencesStoreProvider).write(preference, String(on));
}
