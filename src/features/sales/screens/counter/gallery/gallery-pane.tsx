import { type RefObject, useRef } from 'react';
import { isTouchDevice } from '#core/ui/fields/touch-device.ts';
import { CounterSearch } from './counter-search.tsx';
import { Gallery } from './gallery.tsx';
import { GalleryChips } from './gallery-chips.tsx';
import styles from './gallery-pane.module.css';

/** Everything that can be sold, to scan, search or tap. */
export function GalleryPane({ search }: { search: RefObject<HTMLInputElement | null> }) {
  const gallery = useRef<HTMLDivElement>(null);

  /** Returns to the search for the next article. Not on a touch screen, where a keyboard would cover the gallery. */
  function goOn() {
    if (isTouchDevice()) return;
    search.current?.focus();
    search.current?.select();
  }

  return (
    <div className={styles.pane}>
      <CounterSearch field={search} onDown={() => gallery.current?.querySelector('button')?.focus()} />
      <GalleryChips />
      <div ref={gallery} className={styles.gallery}>
        <Gallery onSell={goOn} />
      </div>
    </div>
  );
}
