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

const watchers = new Set<() => void>();
let windowWidth: number | undefined;

function subscribeToWindow(changed: () => void): () => void {
  watchers.add(changed);
  return () => watchers.delete(changed);
}

/** Asked once for each size of the window: the browser lays the whole page out to answer. */
function readWindow(): number {
  windowWidth ??= followWindow();
  return windowWidth;
}

function followWindow(): number {
  const measure = () => document.documentElement.clientWidth || innerWidth;
  // One listener for everybody: each hears of a new size after it has been measured.
  addEventListener('resize', () => {
    windowWidth = measure();
    for (const changed of watchers) changed();
  });
  return measure();
}
