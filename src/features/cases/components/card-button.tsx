/*
 * Wraps its content in a native button, typed as button so that a press does not submit a
 * surrounding form; onPress gets no event.
 */
import type { ReactNode } from 'react';
import styles from './card-button.module.css';

interface CardButtonProps {
  children: ReactNode;
  onPress: () => unknown;
  testId?: string;
}

/** Makes a whole card one button. */
export function CardButton({ children, onPress, testId }: CardButtonProps) {
  return (
    <button type="button" className={styles.button} onClick={() => onPress()} data-testid={testId}>
      {children}
    </button>
  );
}
