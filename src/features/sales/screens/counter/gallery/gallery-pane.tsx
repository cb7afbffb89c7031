/*
 * Puts the search, the chips and the gallery together and moves the focus between them. The arrow
 * key down goes from the search to the first button in the gallery, and a sale leads back to the
 * search. The ref to the field belongs to the caller, so code outside the pane can reach the
 * field, too.
 */
import { type RefObject, useRef } from 'react';
import { useContainer } from '#core/providers/react.tsx';
import { mayFocusSearch } from '#core/ui/scan/code-hearers.ts';
import { CounterSearch } from './counter-search.tsx';
import { Gallery } from './gallery.tsx';
import { GalleryChips } from './gallery-chips.tsx';
import styles from './gallery-pane.module.css';

/** Everything that can be sold, to scan, search or tap. */
export function GalleryPane({ search }: { search: RefObject<HTMLInputElement | null> }) {
  const container = useContainer();
  const gallery = useRef<HTMLDivElement>(null);

  /** Returns to the search for the next article. */
  function goOn() {
    if (!mayFocusSearch(container)) return;
    search.current?.focus();
    // Selects the text that is left, so the next input replaces it instead of being appended.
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
