import { preferencesStoreProvider } from '#core/device/capabilities.ts';
import { useWatch } from '#core/providers/index.ts';
import { state } from '#core/providers/provider.ts';
import { type Language, languages, say, type Text, type TextValues } from './text.ts';

/** The language of the screens: French until the user chooses another, whatever the device speaks. */
export const languageProvider = state<Language>('language', (ref) => {
  const stored = ref.read(preferencesStoreProvider).read('app.locale');
  return languages.find((language) => language === stored) ?? 'fr';
});

/**
 * Gives texts in the current language.
 *
 *     const t = useText();
 *     <Button>{t(texts.save)}</Button>
 */
export function useText(): (text: Text, values?: TextValues) => string {
  const language = useWatch(languageProvider);
  return (text, values) => say(language, text, values);
}
