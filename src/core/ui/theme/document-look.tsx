import { DirectionProvider } from '@base-ui/react/direction-provider';
import { type ReactNode, useLayoutEffect } from 'react';
import { languageProvider } from '#core/l10n/screen-language.ts';
import { useWatch } from '#core/providers/react.tsx';
import { isFirefox } from '#platform/is-firefox.ts';
import { themeModeProvider } from './theme.ts';

/**
 * Applies the language, direction and theme to the document. There is one, around the whole app, so that the arrow keys in
 * menus and tabs follow the direction too.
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
    // Changes of theme are animated, except for the first one and on a hidden page.
    if (dataset.theme && document.startViewTransition) {
      document.startViewTransition(show).ready.catch(() => {});
    } else show();
    // The browser starts the animation a moment later, when another theme may have been chosen.
    return () => {
      isCurrent = false;
    };
  }, [theme]);
  useLayoutEffect(measureScrollbar, []);
  return <DirectionProvider direction={direction}>{children}</DirectionProvider>;
}

/** In Firefox, scrollbars are as wide as the system has them, or lie above the page. */
function measureScrollbar(): void {
  if (!isFirefox()) return;
  const box = document.createElement('div');
  box.style.overflow = 'scroll';
  document.body.append(box);
  document.documentElement.style.setProperty('--scrollbar', `${box.offsetWidth - box.clientWidth}px`);
  box.remove();
}
