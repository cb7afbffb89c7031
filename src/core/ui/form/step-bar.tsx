import styles from './step-bar.module.css';

interface StepBarProps {
  steps: readonly { label: string; testId?: string }[];
  /** The position of the present step, starting with 0. */
  current: number;
  /** Lets users open each step. Without it the bar only shows the progress. */
  onSelected?: (step: number) => void;
  testId?: string;
}

/**
 * The progress in a sequence of steps.
 *
 *     <StepBar steps={[{ label: t(texts.file) }, { label: t(texts.columns) }]} current={1} />
 */
export function StepBar({ steps, current, onSelected, testId }: StepBarProps) {
  const Bar = onSelected ? 'nav' : 'div';
  const Step = onSelected ? 'button' : 'span';
  return (
    <Bar className={styles.steps} data-testid={testId}>
      {steps.map(({ label, testId }, index) => (
        <Step
          key={label}
          {...(onSelected && { type: 'button', onClick: () => onSelected(index) })}
          className={index <= current ? `${styles.step} ${styles.reached}` : styles.step}
          aria-current={index === current ? 'step' : undefined}
          data-testid={testId}
        >
          <span className={styles.number}>{index + 1}</span>
          <span className={styles.label}>{label}</span>
        </Step>
      ))}
    </Bar>
  );
}
