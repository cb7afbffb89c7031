import { useMemo } from 'react';
import { preferencesStoreProvider } from '#core/device/capabilities.ts';
import { type Container, state, useWatch } from '#core/providers/index.ts';
import { type Language, languageCodeOf, type Translate, textIn } from './text.ts';

const storageKey = 'app.locale';

/** The language of the screens: French until the user chooses another, whatever the device speaks. */
export const languageProvider = state('language', (ref) =>
  languageCodeOf(ref.read(preferencesStoreProvider).read(storageKey)),
);

/** Shows the app in another language at once, and keeps it for the next start. */
export async function setLanguage(container: Container, locale: string): Promise<void> {
  const language = languageCodeOf(locale);
  container.set(languageProvider, language);
  await container.read(preferencesStoreProvider).write(storageKey, language);
}

export function useLanguage(): Language {
  return useWatch(languageProvider);
}

/**
 * Gives texts in the current language.
 *
 *     const t = useText();
 *     <Button>{t(texts.save)}</Button>
 *     <p>{t(partCount, { count: parts.length })}</p>
 */
export function useText(): Translate {
  const language = useLanguage();
  return useMemo(() => textIn(language), [language]);
}
