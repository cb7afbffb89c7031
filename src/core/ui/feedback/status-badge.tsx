import { Icon } from '../icon.tsx';
import { VisuallyHidden } from '../visually-hidden.tsx';
import styles from './status-badge.module.css';

/** The colours of badges, named after their meaning for a repair. Other records use them too. */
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
  icon?: string;
  /** The full words for screen readers, if the label is an abbreviation. */
  spoken?: string;
  size?: 's' | 'm';
  strikeThrough?: boolean;
  testId?: string;
}

/**
 * The state of a record as a small coloured badge.
 *
 *     <StatusBadge tone="ready" label={t(statusLabels.ready)} size="s" />
 */
export function StatusBadge(props: StatusBadgeProps) {
  const { tone, label, icon, spoken = label, size = 'm', strikeThrough = false, testId } = props;
  const colors = `--status-${tone.replace(/[A-Z]/, (letter) => `-${letter.toLowerCase()}`)}`;
  return (
    <span
      className={`${styles.badge} ${styles[size]}`}
      style={{ background: `var(${colors}-fill)`, color: `var(${colors}-text)` }}
      data-testid={testId}
    >
      {icon && <Icon path={icon} size={14} />}
      <span className={styles.label} aria-hidden={spoken !== label || undefined} data-whole>
        {strikeThrough ? <s>{label}</s> : label}
      </span>
      {spoken !== label && <VisuallyHidden>{spoken}</VisuallyHidden>}
    </span>
  );
}
