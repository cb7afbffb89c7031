import { type RefCallback, useCallback, useRef } from 'react';
import { bringsUpKeyboard } from '../fields/touch-device.ts';

/**
 * Gives a page that shows the focus, if nothing on the screen has it: where it was when the page was left, such as on
 * the row that led to another page. The Tab key goes on from there, not from the navigation.
 */
export function useKeptFocus(): RefCallback<HTMLElement> {
  const kept = useRef<Element>(null);
  return useCallback((page: HTMLElement | null) => {
    if (!page) return;
    const { activeElement } = document;
    if (activeElement === document.body || !activeElement?.checkVisibility()) {
      const last = kept.current;
      const returns = last instanceof HTMLElement && page.contains(last) && !bringsUpKeyboard(last);
      (returns ? last : page).focus({ preventScroll: true });
    }
    return () => {
      kept.current = document.activeElement;
    };
  }, []);
}
