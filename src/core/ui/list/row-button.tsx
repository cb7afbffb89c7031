import { useContext, useId } from 'react';
import { Icon } from '../icon.tsx';
import { NamedWith } from '../named-with.ts';
import styles from './row-button.module.css';

interface RowButtonProps {
  label: string;
  icon: string;
  onPress: (button: HTMLElement) => unknown;
  testId?: string;
}

/**
 * An icon at the end of a row. It is simpler than other buttons because a scrolling table draws hundreds of them. Keyboard
 * users reach the same actions in the row's menu.
 */
export function RowButton({ label, icon, onPress, testId }: RowButtonProps) {
  const id = useId();
  const row = useContext(NamedWith);
  return (
    <button
      id={id}
      type="button"
      className={styles.button}
      tabIndex={-1}
      title={label}
      aria-label={label}
      aria-labelledby={row && `${id} ${row}`}
      onClick={(event) => onPress(event.currentTarget)}
      data-testid={testId}
    >
      <Icon path={icon} />
    </button>
  );
}
