import { useMemo } from 'react';
import { errorText } from './error-text.ts';
import { useLanguage } from './language.ts';
import type { Text } from './text.ts';

/**
 * Puts errors into words in the present language.
 *
 *     const errorText = useErrorText();
 *     <Banner tone="danger" message={errorText(save.error)} />
 */
export function useErrorText(): (error: unknown, otherwise?: Text) => string {
  const language = useLanguage();
  return useMemo(() => (error, otherwise) => errorText(language, error, otherwise), [language]);
}
