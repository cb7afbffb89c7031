import styles from './step-bar.module.css';

interface StepBarProps {
  steps: readonly { label: string; testId?: string }[];
  /** By number, from 0. */
  current: number;
  /** Makes each step lead to its place; without it the bar only tells where one is. */
  onSelected?: (step: number) => void;
  testId?: string;
}

/**
 * How far one has come in what goes step by step.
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
