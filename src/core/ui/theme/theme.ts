import '@fontsource-variable/inter/index.css';
import '@fontsource/ibm-plex-sans-arabic/arabic-400.css';
import '@fontsource/ibm-plex-sans-arabic/arabic-600.css';
import './base.css';
import { preferencesStoreProvider } from '#core/device/capabilities.ts';
import { type Container, state } from '#core/providers/index.ts';

const storageKey = 'app.theme_mode';

export const themeModes = ['system', 'light', 'dark'] as const;

type ThemeMode = (typeof themeModes)[number];

/** Light, dark, or whatever the device shows. */
export const themeModeProvider = state<ThemeMode>('themeMode', (ref) => {
  const stored = ref.read(preferencesStoreProvider).read(storageKey);
  return themeModes.find((mode) => mode === stored) ?? 'system';
});

/** Shows the app in another theme at once, and keeps it for the next start. */
export async function setThemeMode(container: Container, mode: ThemeMode): Promise<void> {
  container.set(themeModeProvider, mode);
  await container.read(preferencesStoreProvider).write(storageKey, mode);
}
