import type { ReactNode } from 'react';
import styles from './metric-tiles.module.css';

interface MetricTilesProps {
  label: string;
  /** How many stand side by side at most, so that the last line is full. */
  most?: number;
  /** For the totals above a list, which begins soon below: on a phone they stand in one line that scrolls sideways. */
  scrolls?: boolean;
  /** Each a `MetricTile`. */
  children: ReactNode;
  testId?: string;
}

/**
 * Figures side by side: two on each line of a phone, on wider screens as many as fit.
 *
 *     <MetricTiles label={t(texts.totals)}><MetricTile … /><MetricTile … /></MetricTiles>
 */
export function MetricTiles({ label, most = 12, scrolls = false, children, testId }: MetricTilesProps) {
  return (
    <section
      className={scrolls ? `${styles.tiles} ${styles.scrolls}` : styles.tiles}
      style={{ '--most': most }}
      aria-label={label}
      data-testid={testId}
    >
      {children}
    </section>
  );
}
