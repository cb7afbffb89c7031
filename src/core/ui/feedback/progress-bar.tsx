import styles from './progress-bar.module.css';

interface ProgressBarProps {
  /** What goes on. */
  label: string;
  /** From 0 to 1; left out where nobody knows. */
  value?: number | undefined;
  testId?: string;
}

/**
 * How far something long has come.
 *
 *     <ProgressBar label={t(downloading)} value={bytes / total} />
 */
export function ProgressBar({ label, value, testId }: ProgressBarProps) {
  return (
    <div
      className={styles.track}
      role="progressbar"
      aria-label={label}
      aria-valuenow={value === undefined ? undefined : Math.round(value * 100)}
      data-testid={testId}
    >
      {value === undefined ? (
        <span className={styles.moving} />
      ) : (
        <span className={styles.filled} style={{ inlineSize: `${value * 100}%` }} />
      )}
    </div>
  );
}
