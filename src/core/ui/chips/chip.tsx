import { Count } from '../figures/count.tsx';
import { Icon } from '../icon.tsx';
import styles from './chip.module.css';

interface ChipProps {
  label: string;
  selected: boolean;
  /** A press selects the chip, or gives it up. */
  onToggle: () => void;
  icon?: string;
  disabled?: boolean;
  /** How many it leads to, above its label. Such chips share the line. */
  count?: string;
  testId?: string;
}

/** A choice in a few words, which stays to be seen. Several stand in a `ChipGroup`. */
export function Chip({ label, selected, onToggle, icon, disabled, count, testId }: ChipProps) {
  return (
    <button
      type="button"
      className={count === undefined ? styles.chip : `${styles.chip} ${styles.counted}`}
      aria-pressed={selected}
      aria-label={count === undefined ? undefined : `${label} (${count})`}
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
