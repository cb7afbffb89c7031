import { Icon } from '../icon.tsx';
import styles from './chip.module.css';

interface ChipProps {
  label: string;
  selected: boolean;
  /** A press selects the chip, or gives it up. */
  onToggle: () => void;
  icon?: string;
  testId?: string;
}

/** A choice in a few words, which stays to be seen. Several stand in a `ChipGroup`. */
export function Chip({ label, selected, onToggle, icon, testId }: ChipProps) {
  return (
    <button
      type="button"
      className={styles.chip}
      aria-pressed={selected}
      onClick={onToggle}
      data-testid={testId}
    >
      {icon && <Icon path={icon} size={18} />}
      {label}
    </button>
  );
}
