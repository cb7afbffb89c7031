import type { ReactNode } from 'react';
import styles from './checkbox.module.css';
import { Choice } from './choice.tsx';
import { FieldLabel } from './field-label.tsx';

interface CheckboxProps {
  label: string;
  /** `mixed` for a box that represents several different values. */
  checked: boolean | 'mixed';
  onChange: (checked: boolean) => void;
  detail?: string | undefined;
  error?: string | undefined;
  /** An icon after the label, which adds to it. */
  mark?: ReactNode;
  /** Shows only the box, as in a table. Screen readers still read the label. */
  hideLabel?: boolean;
  /** Marks the label to say that the box must be ticked. */
  required?: boolean;
  disabled?: boolean;
  testId?: string;
}

/**
 *     <Checkbox label={t(texts.withCharger)} checked={withCharger} onChange={setWithCharger} />
 */
export function Checkbox(props: CheckboxProps) {
  const { label, checked, onChange, detail, error, hideLabel = false, required, disabled, testId } = props;
  const box = (
    <input
      type="checkbox"
      className={styles.box}
      ref={(input) => {
        if (input) input.indeterminate = checked === 'mixed';
      }}
      checked={checked === true}
      onChange={(event) => onChange(event.target.checked)}
      disabled={disabled}
      aria-label={hideLabel ? label : undefined}
      aria-invalid={error !== undefined}
      aria-required={required}
      data-testid={testId}
    />
  );
  if (hideLabel) return box;
  return (
    <Choice
      label={
        <span>
          <FieldLabel text={label} required={required} />
          {props.mark}
        </span>
      }
      detail={detail}
      error={error}
    >
      {box}
    </Choice>
  );
}
