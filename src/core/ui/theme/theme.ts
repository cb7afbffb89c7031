import '@fontsource-variable/inter/index.css';
import '@fontsource/ibm-plex-sans-arabic/arabic-400.css';
import '@fontsource/ibm-plex-sans-arabic/arabic-600.css';
import './base.css';
import { preferencesStoreProvider } from '#core/device/capabilities.ts';
import { state } from '#core/providers/index.ts';

export const themeModes = ['system', 'light', 'dark'] as const;

export type ThemeMode = (typeof themeModes)[number];

/** Light, dark, or whatever the device shows. */
export const themeModeProvider = state<ThemeMode>('themeMode', (ref) => {
  const stored = ref.read(preferencesStoreProvider).read('app.theme_mode');
  return themeModes.find((mode) => mode === stored) ?? 'system';
});
