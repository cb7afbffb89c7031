import { useLayoutEffect } from 'react';
import { languageProvider } from '#core/l10n/language.ts';
import { useWatch } from '#core/providers/index.ts';
import { themeModeProvider } from './theme.ts';

/** Gives the document the language, the direction and the theme in force. Stands once, at the root. */
export function DocumentLook() {
  const language = useWatch(languageProvider);
  const theme = useWatch(themeModeProvider);
  useLayoutEffect(() => {
    const root = document.documentElement;
    root.lang = language;
    root.dir = language === 'ar' ? 'rtl' : 'ltr';
  }, [language]);
  useLayoutEffect(() => {
    const { dataset } = document.documentElement;
    const show = () => {
      dataset.theme = theme;
    };
    // The page fades from one theme into the other, but not from nothing into its first. A hidden one skips that.
    if (dataset.theme && document.startViewTransition) {
      document.startViewTransition(show).ready.catch(() => {});
    } else show();
  }, [theme]);
  return null;
}
