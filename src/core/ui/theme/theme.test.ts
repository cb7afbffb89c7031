/*
 * Checks how the theme mode is read from the preferences and written back, with a store in memory
 * in place of that of the device.
 */
import { expect, it } from 'vitest';
import { preferencesStoreProvider } from '#core/device/capabilities.ts';
import { Container, override } from '#core/providers/index.ts';
import { memoryPreferencesStore } from '#platform/preferences-store.ts';
import { setThemeMode, themeModeProvider } from './theme.ts';

// The comparison is exact, so `Dark` with a capital counts as unknown and falls back to `system`,
// as does a missing value.
it.each([
  ['dark', 'dark'],
  ['Dark', 'system'],
  [undefined, 'system'],
])('starts from the stored theme: %s gives %s', (stored, mode) => {
  const store = memoryPreferencesStore(stored ? { 'app.theme_mode': stored } : {});
  const container = new Container([override(preferencesStoreProvider, () => store)]);
  expect(container.read(themeModeProvider)).toBe(mode);
});

it('keeps the chosen theme for the next start', async () => {
  const store = memoryPreferencesStore();
  // Both containers share this store but no state, so the second one can know `light` only from
  // what was written.
  const overrides = [override(preferencesStoreProvider, () => store)];
  await setThemeMode(new Container(overrides), 'light');
  expect(new Container(overrides).read(themeModeProvider)).toBe('light');
});
