/*
 * Checks how a locale is reduced to a supported language, and that a choice outlives a restart.
 */
import { expect, it } from 'vitest';
import { preferencesStoreProvider } from '#core/device/capabilities.ts';
import { Container, override } from '#core/providers/index.ts';
import { memoryPreferencesStore } from '#platform/preferences-store.ts';
import { languageProvider, setLanguage } from './screen-language.ts';
import { languageCodeOf } from './text.ts';

// Region suffixes are dropped, but case and spaces are not forgiven: 'AR' and ' ar' fall back to
// French.
it.each([
  ['ar', 'ar'],
  ['ar_DZ', 'ar'],
  ['en-GB', 'en'],
  ['AR', 'fr'],
  [' ar', 'fr'],
  ['de', 'fr'],
  ['', 'fr'],
  [undefined, 'fr'],
  [7, 'fr'],
])('reads %j as %s', (locale, language) => {
  expect(languageCodeOf(locale)).toBe(language);
});

it('starts in French and comes back in the language that was chosen', async () => {
  const preferences = memoryPreferencesStore();
  // A new container over the same preferences stands for a restart.
  const start = () => new Container([override(preferencesStoreProvider, () => preferences)]);
  const first = start();
  expect(first.read(languageProvider)).toBe('fr');
  const stored = setLanguage(first, 'ar_DZ');
  // Read before the await, as the switch must not wait for storage.
  expect(first.read(languageProvider)).toBe('ar');
  await stored;
  // The reduced code is stored, not 'ar_DZ'.
  expect(preferences.read('app.locale')).toBe('ar');
  expect(start().read(languageProvider)).toBe('ar');
});
