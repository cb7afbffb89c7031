/*
 * Draws the numbered tabs from the list of steps and reports the index of the pressed one; the
 * current step is held by the caller.
 */
import { useText } from '#core/l10n/language.ts';
import type { IntakeStep } from './intake-state.ts';
import styles from './intake-step-tabs.module.css';
import { steps } from './texts.ts';

interface IntakeStepTabsProps {
  /**
   * Counts from zero. At 1, the first two tabs look reached, but only the second, numbered 2, is
   * marked as the current step.
   */
  current: IntakeStep;
  onStepSelected: (step: IntakeStep) => void;
}

/** The steps of the form, numbered; any of them can be opened at any time. */
export function IntakeStepTabs({ current, onStepSelected }: IntakeStepTabsProps) {
  const t = useText();
  return (
    <nav className={styles.tabs}>
      {steps.map((label, index) => (
        <button
          key={label.fr}
          type="button"
          className={index <= current ? `${styles.tab} ${styles.reached}` : styles.tab}
          aria-current={index === current ? 'step' : undefined}
          onClick={() => onStepSelected(index as IntakeStep)}
          data-testid={`intake-step-tab-${index}`}
        >
          <span className={styles.number}>{index + 1}</span>
          <span className={styles.label}>{t(label)}</span>
        </button>
      ))}
    </nav>
  );
}
