import styles from './status-badge.module.css';

/** The colours of a badge, named after what they mean on a repair; other records borrow them. */
export type StatusTone =
  | 'pending'
  | 'inspected'
  | 'accepted'
  | 'waitingParts'
  | 'inProgress'
  | 'completed'
  | 'ready'
  | 'refused'
  | 'delivered'
  | 'returned'
  | 'cancelled';

interface StatusBadgeProps {
  tone: StatusTone;
  label: string;
  size?: 's' | 'm';
  strikeThrough?: boolean;
  testId?: string;
}

/**
 * Where a record stands, as a small coloured badge.
 *
 *     <StatusBadge tone="ready" label={t(statusLabels.ready)} size="s" />
 */
export function StatusBadge({ tone, label, size = 'm', strikeThrough = false, testId }: StatusBadgeProps) {
  const colors = `--status-${tone.replace(/[A-Z]/, (letter) => `-${letter.toLowerCase()}`)}`;
  return (
    <span
      className={`${styles.badge} ${styles[size]}`}
      style={{ background: `var(${colors}-fill)`, color: `var(${colors}-text)` }}
      data-testid={testId}
    >
      <span className={styles.label}>{strikeThrough ? <s>{label}</s> : label}</span>
    </span>
  );
}
