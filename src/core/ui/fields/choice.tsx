import type { ReactNode } from 'react';
import styles from './choice.module.css';

interface ChoiceProps {
  label: ReactNode;
  detail?: string | undefined;
  error?: string | undefined;
  /** Puts the control after the words, where people expect switches. */
  controlLast?: boolean;
  /** The native control. */
  children: ReactNode;
}

/** The line of a check box, radio button or switch: the control and its words. */
export function Choice({ label, detail, error, controlLast = false, children }: ChoiceProps) {
  return (
    // biome-ignore lint/a11y/noLabelWithoutControl: the control is among the children
    <label className={styles.choice}>
      {!controlLast && children}
      <span className={styles.words}>
        {label}
        {(error ?? detail) && (
          <span className={error === undefined ? styles.detail : styles.error}>{error ?? detail}</span>
        )}
      </span>
      {controlLast && children}
    </label>
  );
}
