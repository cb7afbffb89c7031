import { DirectionProvider } from '@base-ui/react/direction-provider';
import { type ReactNode, useLayoutEffect } from 'react';
import { languageProvider } from '#core/l10n/screen-language.ts';
import { useWatch } from '#core/providers/react.tsx';
import { themeModeProvider } from './theme.ts';

/**
 * Gives the document and everything in it the language, the direction and the theme in force. Stands once, around
 * the whole app: the arrow keys of menus and tabs follow the direction too.
 */
export function DocumentLook({ children }: { children?: ReactNode }) {
  const language = useWatch(languageProvider);
  const theme = useWatch(themeModeProvider);
  const direction = language === 'ar' ? 'rtl' : 'ltr';
  useLayoutEffect(() => {
    const root = document.documentElement;
    root.lang = language;
    root.dir = direction;
  }, [language, direction]);
  useLayoutEffect(() => {
    const { dataset } = document.documentElement;
    if (dataset.theme === theme) return;
    let isCurrent = true;
    const show = () => {
      if (isCurrent) dataset.theme = theme;
    };
    // The page fades from one theme into the other, but not from nothing into its first. A hidden one skips that.
    if (dataset.theme && document.startViewTransition) {
      document.startViewTransition(show).ready.catch(() => {});
    } else show();
    // The browser begins to fade a moment later: by then another theme may have been chosen.
    return () => {
      isCurrent = false;
    };
  }, [theme]);
  return <DirectionProvider direction={direction}>{children}</DirectionProvider>;
}
