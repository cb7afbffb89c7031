import { Count } from '../figures/count.tsx';
import { Icon } from '../icon.tsx';
import styles from './chip.module.css';

interface ChipProps {
  label: string;
  selected: boolean;
  /** Selects the chip, or deselects it. */
  onToggle: () => void;
  icon?: string;
  disabled?: boolean;
  /** The number of results, shown above the label. Chips with a count share the line equally. */
  count?: string;
  testId?: string;
}

/** A selectable option in a few words. Put several into a `ChipGroup`. */
export function Chip({ label, selected, onToggle, icon, disabled, count, testId }: ChipProps) {
  return (
    <button
      type="button"
      className={count === undefined ? styles.chip : `${styles.chip} ${styles.counted}`}
      aria-pressed={selected}
      onClick={onToggle}
      disabled={disabled}
      data-counted={count !== undefined || undefined}
      data-testid={testId}
    >
      {count !== undefined && (
        <span className={styles.count}>
          <Count>{count}</Count>
        </span>
      )}
      {icon && <Icon path={icon} size={18} />}
      {label}
    </button>
  );
}
