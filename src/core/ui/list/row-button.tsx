import { Icon } from '../icon.tsx';
import styles from './row-button.module.css';

interface RowButtonProps {
  label: string;
  icon: string;
  onPress: (button: HTMLElement) => unknown;
  testId?: string;
}

/**
 * An icon at the end of a row. It is plainer than other buttons, because hundreds pass by while a table scrolls; the
 * keyboard reaches the same from the row's menu.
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
