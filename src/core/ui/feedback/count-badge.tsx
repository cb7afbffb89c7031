import styles from './count-badge.module.css';

interface CountBadgeProps {
  count?: number | undefined;
  /** Above it the badge says that there are more: `99+`. */
  most?: number | undefined;
  /** On the corner of an icon, on a corner without the figure, or in a line of its own text. */
  place?: 'corner' | 'dot' | 'line';
}

/** A count, shown from 1 on. */
export function CountBadge({ count = 0, most = Infinity, place = 'corner' }: CountBadgeProps) {
  if (count < 1) return null;
  const figure = count > most ? `${most}+` : count;
  return <span className={`${styles.badge} ${styles[place]}`}>{place === 'dot' ? null : figure}</span>;
}
