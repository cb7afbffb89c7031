import { Children, type ReactNode } from 'react';
import { useMeasuredWidth } from '../layout/use-measured-width.ts';
import styles from './metric-tiles.module.css';
import { tileColumns } from './tile-columns.ts';

interface MetricTilesProps {
  label: string;
  /** How many stand side by side at most; they take the whole width then. */
  most?: number;
  /** For counts, which need no line of their own on a phone. */
  counts?: boolean;
  /** For the totals above a list, which begins soon below: on a phone they stand in one line that scrolls sideways. */
  scrolls?: boolean;
  /** Each a `MetricTile`. */
  children: ReactNode;
  testId?: string;
}

const GAP = 8;
const LEAST = 150;

/**
 * Figures side by side: two on each line of a phone, on wider screens as many as fit and leave none alone.
 *
 *     <MetricTiles label={t(texts.totals)}><MetricTile … /><MetricTile … /></MetricTiles>
 */
export function MetricTiles({ label, most, counts, scrolls, children, testId }: MetricTilesProps) {
  const [measure, width] = useMeasuredWidth();
  const tiles = Children.toArray(children).length;
  const room = Math.max(2, Math.floor((width + GAP) / (LEAST + GAP)));
  const columns = tileColumns(tiles, Math.min(room, most ?? room));
  const isLoose = most === undefined && columns === tiles;
  const className = [
    styles.tiles,
    columns === 2 && tiles > 2 && styles.pairs,
    counts && styles.counts,
    scrolls && styles.scrolls,
  ];
  return (
    <section
      ref={measure}
      className={className.filter(Boolean).join(' ')}
      style={{ '--columns': columns, '--widest': isLoose ? '220px' : '1fr' }}
      aria-label={label}
      data-testid={testId}
    >
      {children}
    </section>
  );
}
