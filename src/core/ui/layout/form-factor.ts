import { createContext, useContext, useSyncExternalStore } from 'react';

export type FormFactor = 'phone' | 'tablet' | 'desktop';

/** Layout follows the width that is given, not the device. */
export function formFactorOf(width: number): FormFactor {
  if (width < 600) return 'phone';
  return width < 1024 ? 'tablet' : 'desktop';
}

/** The width that a page was given, where that is not the window's. */
export const WidthContext = createContext<number | undefined>(undefined);

export function useWidth(): number {
  const given = useContext(WidthContext);
  const windowWidth = useSyncExternalStore(subscribeToWindow, readWindow);
  return given ?? windowWidth;
}

/** Whether this page is laid out for a phone (under 600 px), a tablet (under 1024) or a desktop. */
export function useFormFactor(): FormFactor {
  return formFactorOf(useWidth());
}

function subscribeToWindow(changed: () => void): () => void {
  addEventListener('resize', changed);
  return () => removeEventListener('resize', changed);
}

let knownWidth: number | undefined;

/** Asked once for each size of the window: the browser lays the whole page out to answer. */
function readWindow(): number {
  if (knownWidth === undefined) {
    knownWidth = document.documentElement.clientWidth || innerWidth;
    // Before those who hear of the new size, and then ask for it.
    addEventListener('resize', () => (knownWidth = undefined), { once: true, capture: true });
  }
  return knownWidth;
}
