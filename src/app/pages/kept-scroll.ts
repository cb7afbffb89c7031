import { useLayoutEffect, useState } from 'react';
import { isFirefox } from '#platform/is-firefox.ts';

/**
 * Brings a page back as far scrolled as it was left. Firefox forgets that of a hidden page when one before it in the document
 * comes or goes. Stands within what is hidden, before the parts that scroll.
 */
export function KeptScroll(): null {
  const [places] = useState(() => new Map<Element, [left: number, top: number]>());
  useLayoutEffect(() => {
    if (!isFirefox()) return;
    for (const [element, place] of places) element.scrollTo(...place);
    const note = (event: Event) => {
      const target = event.target as Element;
      if (target.closest?.('main')) places.set(target, [target.scrollLeft, target.scrollTop]);
    };
    addEventListener('scroll', note, { capture: true });
    return () => removeEventListener('scroll', note, { capture: true });
  }, [places]);
  return null;
}
