import { type RefCallback, useCallback, useRef } from 'react';
import { bringsUpKeyboard } from '../fields/touch-device.ts';

/**
 * Returns the focus to a page when it is shown again: to the element that had it when the page was left, such as the row that
 * opened another page. The Tab key then continues from there. Whoever chose the page in the navigation goes on in the page.
 * If something else has the focus, such as the search, it keeps it.
 */
export function useKeptFocus(): RefCallback<HTMLElement> {
  const kept = useRef<Element>(null);
  return useCallback((page: HTMLElement | null) => {
    if (!page) return;
    const { activeElement } = document;
    if (
      activeElement === document.body ||
      !activeElement?.checkVisibility() ||
      activeElement.closest('nav')
    ) {
      const last = kept.current;
      const returns = last instanceof HTMLElement && page.contains(last) && !bringsUpKeyboard(last);
      (returns ? last : page).focus({ preventScroll: true });
    }
    return () => {
      kept.current = document.activeElement;
    };
  }, []);
}
