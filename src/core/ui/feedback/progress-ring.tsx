import { Spinner } from '../actions/spinner.tsx';
import styles from './progress-ring.module.css';

const SIZE = 24;
const STROKE = 3;

/** How far one thing of several has come, from 0 to 1; turns where nobody knows. What it stands for is said beside it. */
export function ProgressRing({ value }: { value: number | undefined }) {
  if (value === undefined) return <Spinner size={SIZE} />;
  const circle = { cx: SIZE / 2, cy: SIZE / 2, r: (SIZE - STROKE) / 2, strokeWidth: STROKE, fill: 'none' };
  return (
    <svg className={styles.ring} width={SIZE} height={SIZE} aria-hidden="true">
      <circle {...circle} className={styles.track} />
      <circle {...circle} className={styles.done} pathLength={1} strokeDasharray={`${value} 1`} />
    </svg>
  );
}
