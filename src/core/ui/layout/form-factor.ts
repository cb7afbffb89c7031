import { createContext, useContext, useSyncExternalStore } from 'react';
import { textScale } from './text-size.ts';

export type FormFactor = 'phone' | 'tablet' | 'desktop';

/** The layout depends on the available width, not on the device. */
export function formFactorOf(width: number): FormFactor {
  if (width < 600) return 'phone';
  return width < 1024 ? 'tablet' : 'desktop';
}

/** The width of a page that does not fill the window, in the same pixels as `useWidth`. */
export const WidthContext = createContext<number | undefined>(undefined);

/**
 * The available width in pixels of the usual text size: with text that is half as large again, a window of 1,200 px has room
 * for as much as one of 800 px.
 */
export function useWidth(): number {
  const given = useContext(WidthContext);
  const windowWidth = useSyncExternalStore(subscribeToWindow, readWindow);
  return given ?? windowWidth;
}

/** Whether this page is laid out for a phone (under 600 px), a tablet (under 1024) or a desktop. */
export function useFormFactor(): FormFactor {
  return formFactorOf(useWidth());
}

/** With less height, a list would show only a few rows below its totals. In `rem`, as larger text needs more. */
const lowWindow = '(height < 45rem)';

/** Whether the window is so low that what is above a list scrolls with its rows, as on a phone that is held sideways. */
export function useIsLow(): boolean {
  return useSyncExternalStore(subscribeToHeight, () => matchMedia(lowWindow).matches);
}

function subscribeToHeight(changed: () => void): () => void {
  const query = matchMedia(lowWindow);
  query.addEventListener('change', changed);
  return () => query.removeEventListener('change', changed);
}

const watchers = new Set<() => void>();
let windowWidth: number | undefined;

function subscribeToWindow(changed: () => void): () => void {
  watchers.add(changed);
  return () => watchers.delete(changed);
}

/** The width of the window, measured once for each size: to answer, the browser has to lay out the whole page. */
function readWindow(): number {
  windowWidth ??= followWindow();
  return windowWidth;
}

function followWindow(): number {
  const measure = () => (document.documentElement.clientWidth || innerWidth) / textScale();
  // A single listener, so that everybody is told after the new width was measured.
  addEventListener('resize', () => {
    windowWidth = measure();
    for (const changed of watchers) changed();
  });
  return measure();
}
