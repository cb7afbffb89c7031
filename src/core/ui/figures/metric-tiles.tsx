import type { ReactNode } from 'react';
import styles from './metric-tiles.module.css';

interface MetricTilesProps {
  label: string;
  /** Each a `MetricTile`. */
  children: ReactNode;
  testId?: string;
}

/**
 * Figures side by side: two on each line of a phone, on wider screens as many as fit.
 *
 *     <MetricTiles label={t(texts.totals)}><MetricTile … /><MetricTile … /></MetricTiles>
 */
export function MetricTiles({ label, children, testId }: MetricTilesProps) {
  return (
    <section className={styles.tiles} aria-label={label} data-testid={testId}>
      {children}
    </section>
  );
}
