import { useWatch } from '#core/providers/react.tsx';
import { languageProvider, screenTextProvider } from './screen-language.ts';
import type { Language, Translate } from './text.ts';

export function useLanguage(): Language {
  return useWatch(languageProvider);
}

/**
 * Gives texts in the current language.
 *
 *     const t = useText();
 *     <IntentButton label={t(texts.save)} onPress={save} />
 *     <p>{t(partCount, { count: parts.length })}</p>
 */
export function useText(): Translate {
  return useWatch(screenTextProvider);
}
