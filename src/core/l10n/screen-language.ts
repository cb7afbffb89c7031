import { preferencesStoreProvider } from '#core/device/capabilities.ts';
import { type Container, service, state } from '#core/providers/index.ts';
import { languageCodeOf, screenTextIn } from './text.ts';

const storageKey = 'app.locale';

/** The language of the screens: French until the user chooses another, whatever the device speaks. */
export const languageProvider = state('language', (ref) =>
  languageCodeOf(ref.read(preferencesStoreProvider).read(storageKey)),
);

/** What `useText()` gives, outside of a component: `const t = container.read(screenTextProvider)`. */
export const screenTextProvider = service('screenText', (ref) => screenTextIn(ref.watch(languageProvider)));

/** Shows the app in another language at once, and keeps it for the next start. */
export async function setLanguage(container: Container, locale: string): Promise<void> {
  const language = languageCodeOf(locale);
  container.set(languageProvider, language);
  await container.read(preferencesStoreProvider).write(storageKey, language);
}
