/*
 * Holds the chosen theme mode and loads the fonts and base styles. The provider takes its first
 * value from the stored preferences; `setThemeMode` updates the container and the store together.
 */
import '@fontsource-variable/inter/index.css';
import '@fontsource/ibm-plex-sans-arabic/arabic-400.css';
import '@fontsource/ibm-plex-sans-arabic/arabic-600.css';
import './base.css';
import { preferencesStoreProvider } from '#core/device/capabilities.ts';
import { type Container, state } from '#core/providers/index.ts';

const storageKey = 'app.theme_mode';

export const themeModes = ['system', 'light', 'dark'] as const;

type ThemeMode = (typeof themeModes)[number];

/** Light, dark, or the same as the device. */
export const themeModeProvider = state<ThemeMode>('themeMode', (ref) => {
  const stored = ref.read(preferencesStoreProvider).read(storageKey);
  // Searching the list instead of casting keeps any other stored text out of the state.
  return themeModes.find((mode) => mode === stored) ?? 'system';
});

/** Changes the theme now and for later starts. */
export async function setThemeMode(container: Container, mode: ThemeMode): Promise<void> {
  // Set before the write, so that the screen need not wait for the store. If the write fails, the
  // promise rejects but the new mode stays.
  container.set(themeModeProvider, mode);
  await container.read(preferencesStoreProvider).write(storageKey, mode);
}
