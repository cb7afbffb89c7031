import { useMemo } from 'react';
import { preferencesStoreProvider } from '#core/device/capabilities.ts';
import { type Container, state, useWatch } from '#core/providers/index.ts';
import { type Language, languages, type Translate, textIn } from './text.ts';

const storageKey = 'app.locale';

/** The language of the screens: French until the user chooses another, whatever the device speaks. */
export const languageProvider = state('language', (ref) =>
  languageCodeOf(ref.read(preferencesStoreProvider).read(storageKey)),
);

/** The app's language for a stored code or a profile's locale, such as `ar_DZ`; French for what it does not speak. */
export function languageCodeOf(locale: unknown): Language {
  const code = typeof locale === 'string' ? locale.split(/[-_]/)[0] : undefined;
  return languages.find((language) => language === code) ?? 'fr';
}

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
