import { Icon } from '../icon.tsx';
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
  return (
    <button
      type="button"
      className={styles.button}
      tabIndex={-1}
      title={label}
      aria-label={label}
      onClick={(event) => onPress(event.currentTarget)}
      data-testid={testId}
    >
      <Icon path={icon} />
    </button>
  );
}
