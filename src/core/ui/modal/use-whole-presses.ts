import { useEffect } from 'react';

/**
 * The second press of a double press belongs to the dialog that got the first. If that has closed it, nothing below is pressed
 * in its place.
 */
export function useWholePresses(): void {
  useEffect(() => {
    let pressed: Element | null = null;
    const hear = (event: MouseEvent) => {
      if (event.detail < 2)
        pressed = event.target instanceof Element ? event.target.closest('[role=dialog]') : null;
      else if (pressed && (!pressed.isConnected || pressed.matches('[data-closed]'))) {
        event.preventDefault();
        event.stopImmediatePropagation();
      }
    };
    const end = new AbortController();
    // The first of them would give what is below the focus.
    for (const type of ['mousedown', 'click'] as const)
      addEventListener(type, hear, { capture: true, signal: end.signal });
    return () => end.abort();
  }, []);
}
