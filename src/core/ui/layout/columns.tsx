import { Children, type ReactNode } from 'react';
import styles from './columns.module.css';
import { useMeasuredWidth } from './use-measured-width.ts';

/** The least width of a column. If there is less room, there is one column less. */
const LEAST = 320;
const GAP = 12;

/**
 * Arranges cards of different heights in columns without gaps, as many as fit. The first cards are side by side at the top.
 *
 *     <Columns><Section … /><Section … /><Section … /></Columns>
 */
export function Columns({ children }: { children: ReactNode }) {
  const [measure, width] = useMeasuredWidth();
  const count = Math.max(1, Math.floor((width + GAP) / (LEAST + GAP)));
  const cards = Children.toArray(children);
  return (
    <div ref={measure} className={styles.columns}>
      {Array.from({ length: count }, (_, column) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a column is its place
        <div key={column} className={styles.column}>
          {cards.filter((_, index) => index % count === column)}
        </div>
      ))}
    </div>
  );
}
