import styles from './progress-bar.module.css';

interface ProgressBarProps {
  /** The name of what is in progress. */
  label: string;
  /** From 0 to 1; undefined if it is not known. */
  value?: number | undefined;
  testId?: string;
}

/**
 * The progress of a long task.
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
