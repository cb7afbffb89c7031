import { preferencesStoreProvider } from '#core/device/capabilities.ts';
import { type Container, service, state } from '#core/providers/index.ts';
import { languageCodeOf, screenTextIn } from './text.ts';

const storageKey = 'app.locale';

/** Where a chosen language is kept until the member's account has it. */
export const untoldLanguageKey = 'app.locale_untold';

/** The language of the screens: French until the user chooses another, whatever the device's language is. */
export const languageProvider = state('language', (ref) =>
  languageCodeOf(ref.read(preferencesStoreProvider).read(storageKey)),
);

/** The same as `useText()` outside of components: `const t = container.read(screenTextProvider)`. */
export const screenTextProvider = service('screenText', (ref) => screenTextIn(ref.watch(languageProvider)));

/** Changes the app's language now and for later starts. */
export async function setLanguage(container: Container, locale: string): Promise<void> {
  const language = languageCodeOf(locale);
  const preferences = container.read(preferencesStoreProvider);
  const stored = [preferences.write(storageKey, language), preferences.write(untoldLanguageKey, language)];
  container.set(languageProvider, language);
  await Promise.all(stored);
}
