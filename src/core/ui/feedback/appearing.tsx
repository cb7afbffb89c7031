import type { ReactNode } from 'react';
import styles from './appearing.module.css';

/**
 * Goes around what appears while somebody fills in a form, such as a warning about what they have just typed. The page scrolls by
 * as much as that takes, so that the field below, which they are about to press, stays under their finger.
 *
 *     <Appearing>{isKnown && <Banner tone="warning" message={t(boughtBefore)} />}</Appearing>
 */
export function Appearing({ children }: { children: ReactNode }) {
  return (
    <div ref={holdWhatIsBelow} className={styles.appearing}>
      {children}
    </div>
  );
}

function holdWhatIsBelow(box: HTMLElement | null) {
  if (!box) return;
  let height: number | undefined;
  const observer = new ResizeObserver(() => {
    // A hidden page has the width 0, and nobody presses anything there.
    if (box.offsetWidth === 0) return;
    const grown = box.offsetHeight - (height ?? box.offsetHeight);
    height = box.offsetHeight;
    if (grown !== 0) scrollerOf(box)?.scrollBy({ top: grown, behavior: 'instant' });
  });
  observer.observe(box);
  return () => observer.disconnect();
}

function scrollerOf({ parentElement: around }: HTMLElement): HTMLElement | null {
  if (!around || /auto|scroll/.test(getComputedStyle(around).overflowY)) return around;
  return scrollerOf(around);
}
