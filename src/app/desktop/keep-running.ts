/*
 * Holds whether the app goes on in the tray without its window: on unless the stored preference is
 * the text 'false', so a missing value counts as on.
 */
import { preferencesStoreProvider } from '#core/device/capabilities.ts';
import { type Ref, state } from '#core/providers/index.ts';

const preference = 'tvx.desktop.keep_running';

export const keepRunningInTrayProvider = state(
  'keepRunningInTray',
  (ref) => ref.read(preferencesStoreProvider).read(preference) !== 'false',
);

export async function setKeepRunning(ref: Pick<Ref, 'read' | 'set'>, on: boolean): Promise<void> {
  // Set before the write, so listeners react without waiting for storage.
  ref.set(keepRunningInTrayProvider, on);
  await ref.read(preferencesStoreProvider).write(preference, String(on));
}
