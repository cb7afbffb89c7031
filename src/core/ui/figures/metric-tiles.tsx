import { Children, type ReactNode } from 'react';
import { useFormFactor, useIsLow } from '../layout/form-factor.ts';
import { rem } from '../layout/text-size.ts';
import { useMeasuredWidth } from '../layout/use-measured-width.ts';
import styles from './metric-tiles.module.css';
import { tileColumns } from './tile-columns.ts';

interface MetricTilesProps {
  /** What screen readers call them, unless they stand in a section with a title. */
  label?: string;
  /** The greatest number side by side. They then fill the width. */
  most?: number;
  /** For counts, which can share a line on a phone. */
  counts?: boolean;
  /**
   * For totals above a list: on a phone and in a low window they are in one line, which scrolls sideways, so that the list
   * starts higher.
   */
  scrolls?: boolean;
  /** Use a `MetricTile` for each. */
  children: ReactNode;
  testId?: string;
}

const GAP = 8;
const LEAST = 150;

/**
 * Figures side by side. A phone shows two on each line. Wider screens show as many as fit, without leaving one alone on the
 * last line.
 *
 *     <MetricTiles label={t(texts.totals)}><MetricTile … /><MetricTile … /></MetricTiles>
 */
export function MetricTiles({ label, most, counts, scrolls, children, testId }: MetricTilesProps) {
  const [measure, width] = useMeasuredWidth();
  const isOnPhone = useFormFactor() === 'phone';
  const isLow = useIsLow();
  const tiles = Children.toArray(children).length;
  const room = Math.max(2, Math.floor((width + GAP) / (LEAST + GAP)));
  const columns = tileColumns(tiles, Math.min(room, most ?? room));
  const isLoose = most === undefined && columns === tiles;
  const isStrip = scrolls && (isOnPhone || isLow);
  const className = [
    styles.tiles,
    columns === 2 && tiles > 2 && styles.pairs,
    counts && styles.counts,
    isStrip && styles.strip,
  ];
  return (
    <section
      ref={measure}
      className={className.filter(Boolean).join(' ')}
      style={{ '--columns': columns, '--widest': isLoose ? rem(220) : '1fr' }}
      aria-label={label}
      // So that the arrow keys can scroll it.
      tabIndex={isStrip ? 0 : undefined}
      data-testid={testId}
    >
      {children}
    </section>
  );
}
