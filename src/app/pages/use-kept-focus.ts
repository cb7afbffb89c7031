import { useLayoutEffect, useRef } from 'react';
import { bringsUpKeyboard } from '#core/ui/fields/brings-up-keyboard.ts';

/** A page that shows again has the focus where it was: on the row, say, that led to another page. */
export function useKeptFocus(): void {
  const kept = useRef<Element>(null);
  useLayoutEffect(() => {
    const { current } = kept;
    const isFree = document.activeElement === document.body;
    if (isFree && current instanceof HTMLElement && !bringsUpKeyboard(current)) {
      current.focus({ preventScroll: true });
    }
    return () => {
      kept.current = document.activeElement;
    };
  }, []);
}
