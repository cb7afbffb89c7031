import styles from './count-badge.module.css';

/** A count on the corner of an icon, from 1 on. `dot` only says that there is one. */
export function CountBadge({ count = 0, dot = false }: { count?: number | undefined; dot?: boolean }) {
  if (count < 1) return null;
  return <span className={dot ? styles.dot : styles.count}>{dot ? null : count}</span>;
}
