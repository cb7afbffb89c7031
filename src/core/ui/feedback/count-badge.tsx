import styles from './count-badge.module.css';

interface CountBadgeProps {
  count?: number | undefined;
  /** On the corner of an icon, on a corner without the figure, or in a line of its own text. */
  place?: 'corner' | 'dot' | 'line';
}

/** A count, shown from 1 on. */
export function CountBadge({ count = 0, place = 'corner' }: CountBadgeProps) {
  if (count < 1) return null;
  return <span className={`${styles.badge} ${styles[place]}`}>{place === 'dot' ? null : count}</span>;
}
