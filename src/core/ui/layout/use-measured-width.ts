import { type RefCallback, useCallback, useState } from 'react';
import { useWidth } from './form-factor.ts';
import { textScale } from './text-size.ts';

/**
 * The width of an element, for a layout that depends on it, in the same pixels as `useWidth`. Provide it as the `WidthContext`,
 * so that everything inside follows it too:
 *
 *     const [measure, width] = useMeasuredWidth();
 *     <div ref={measure}><WidthContext value={width}>…</WidthContext></div>
 *
 * For the first drawing, which nobody sees, it is the width of the surroundings. `isMeasured` is false then.
 */
export function useMeasuredWidth(): [measure: RefCallback<HTMLElement>, width: number, isMeasured: boolean] {
  const around = useWidth();
  const [width, setWidth] = useState<number>();
  const measure = useCallback((element: HTMLElement | null) => {
    if (!element) return;
    // A hidden page has the width 0, and keeps its layout.
    const read = () => element.clientWidth > 0 && setWidth(element.clientWidth / textScale());
    read();
    const observer = new ResizeObserver(read);
    observer.observe(element);
    return () => observer.disconnect();
  }, []);
  return [measure, width ?? around, width !== undefined];
}
