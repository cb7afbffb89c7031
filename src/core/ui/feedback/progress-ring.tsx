import { Spinner } from '../actions/spinner.tsx';
import { rem } from '../layout/text-size.ts';
import styles from './progress-ring.module.css';

const SIZE = 24;
const STROKE = 3;

/** The progress of one item among several, from 0 to 1. It spins if that is not known. Put a description next to it. */
export function ProgressRing({ value }: { value: number | undefined }) {
  if (value === undefined) return <Spinner size={SIZE} />;
  const circle = { cx: SIZE / 2, cy: SIZE / 2, r: (SIZE - STROKE) / 2, strokeWidth: STROKE, fill: 'none' };
  return (
    <svg
      className={styles.ring}
      viewBox={`0 0 ${SIZE} ${SIZE}`}
      width={rem(SIZE)}
      height={rem(SIZE)}
      aria-hidden="true"
    >
      <circle {...circle} className={styles.track} />
      <circle {...circle} className={styles.done} pathLength={1} strokeDasharray={`${value} 1`} />
    </svg>
  );
}
