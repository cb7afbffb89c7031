import { type RefObject, useRef } from 'react';
import { CounterSearch } from './counter-search.tsx';
import { Gallery } from './gallery.tsx';
import { GalleryChips } from './gallery-chips.tsx';
import styles from './gallery-pane.module.css';

/** Everything that can be sold: to be scanned, searched for or tapped. */
export function GalleryPane({ search }: { search: RefObject<HTMLInputElement | null> }) {
  const gallery = useRef<HTMLDivElement>(null);
  return (
    <div className={styles.pane}>
      <CounterSearch field={search} onDown={() => gallery.current?.querySelector('button')?.focus()} />
      <GalleryChips />
      <div ref={gallery} className={styles.gallery}>
        <Gallery />
      </div>
    </div>
  );
}
