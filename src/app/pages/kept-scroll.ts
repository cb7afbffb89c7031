import { useLayoutEffect, useState } from 'react';
import { isFirefox } from '#platform/is-firefox.ts';

/**
 * Brings a page back as far scrolled as it was left. Firefox forgets that of a hidden page when one before it in the document
 * comes or goes. Stands within what is hidden, before the parts that scroll.
 */
export function KeptScroll(): null {
  const [places] = useState(() => new Map<Element, ScrollToOptions>());
  useLayoutEffect(() => {
    if (!isFirefox()) return;
    for (const [element, place] of places) {
      if (element.isConnected) element.scrollTo(place);
      else places.delete(element);
    }
    const note = ({ target }: Event) => {
      if (!(target instanceof Element) || !target.closest('main')) return;
      places.set(target, { left: target.scrollLeft, top: target.scrollTop, behavior: 'instant' });
    };
    addEventListener('scroll', note, { capture: true });
    return () => removeEventListener('scroll', note, { capture: true });
  }, [places]);
  return null;
}
