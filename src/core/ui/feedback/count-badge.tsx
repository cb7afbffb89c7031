import styles from './count-badge.module.css';

interface CountBadgeProps {
  count?: number | undefined;
  /** For higher counts the badge shows this one and a plus: `99+`. */
  most?: number | undefined;
  /** In the corner of an icon with its figure, there as a dot without it, or within a line of text. */
  place?: 'corner' | 'dot' | 'line';
}

/** A count. Nothing is shown for 0. */
export function CountBadge({ count = 0, most = Infinity, place = 'corner' }: CountBadgeProps) {
  if (count < 1) return null;
  const figure = count > most ? `${most}+` : count;
  return <span className={`${styles.badge} ${styles[place]}`}>{place === 'dot' ? null : figure}</span>;
}
