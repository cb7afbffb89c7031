import { type ReactNode, useId } from 'react';
import styles from './chip-group.module.css';
import chips from './chip-lines.module.css';
import { useChipKeys } from './use-chip-keys.ts';

interface ChipGroupProps {
  label?: string | undefined;
  /** Only screen readers get the label. For chips that make clear by themselves what they choose. */
  labelHidden?: boolean;
  /** For filters: on a phone they are in one line, which scrolls sideways. */
  scrolls?: boolean;
  children: ReactNode;
  testId?: string | undefined;
}

/** Chips that belong together, after a label that says what they choose. */
export function ChipGroup({ label, labelHidden = false, scrolls = false, children, testId }: ChipGroupProps) {
  const id = useId();
  const keys = useChipKeys();
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset cannot be laid out in a line with its legend
    <div
      role="group"
      className={`${styles.group} ${scrolls ? styles.scrolls : chips.lines}`}
      aria-labelledby={label && id}
      data-testid={testId}
      {...keys}
    >
      {label && (
        <span id={id} className={styles.label} hidden={labelHidden}>
          {label}
        </span>
      )}
      {children}
    </div>
  );
}
