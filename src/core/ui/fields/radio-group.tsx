/*
 * Renders one native radio button per option, each within a `Choice` line, under a common label
 * and error message. The parent holds the chosen value; a click only reports the option's value
 * through `onChange`, and the mark moves when the new `value` comes back. One generated id ties
 * the buttons, the label and the message together.
 */
import { useId } from 'react';
import { Choice } from './choice.tsx';
import { FieldLabel } from './field-label.tsx';
import { FieldMessage } from './field-message.tsx';
import type { Option } from './option.ts';
import styles from './radio-group.module.css';

interface RadioGroupProps<T> {
  label: string;
  /**
   * With `undefined`, or a value that equals no option, no button is checked, unless an option
   * itself has that value.
   */
  value: T | undefined;
  onChange: (value: T) => void;
  /**
   * Values are compared with `===`, so objects must be the same instances. Their `String` form is
   * the React key and must differ between options: `1` and `'1'` would clash, as would two plain
   * objects.
   */
  options: readonly Option<T>[];
  /** Puts short options next to each other. */
  row?: boolean;
  /**
   * The label then becomes the group's `aria-label`, as there is no visible element to refer to.
   */
  hideLabel?: boolean;
  required?: boolean;
  error?: string | undefined;
  /**
   * Disables the whole group; an option's own `disabled` affects just that button.
   */
  disabled?: boolean;
  testId?: string;
}

/**
 * A choice between a few options that are all visible.
 *
 *     <RadioGroup label={t(texts.refund)} value={refund} onChange={setRefund} options={[
 *       { value: 'now', label: t(texts.refundNow) },
 *       { value: 'credit', label: t(texts.keepAsCredit), detail: t(texts.creditExplained) },
 *     ]} />
 */
export function RadioGroup<T>(props: RadioGroupProps<T>) {
  const { label, value, onChange, options, row, hideLabel, required, error, disabled, testId } = props;
  // Also the `name` of the radio buttons. Browsers treat buttons with one name as a group, so a
  // unique name keeps two groups on a page from unchecking each other.
  const id = useId();
  return (
    <div
      role="radiogroup"
      className={styles.group}
      aria-label={hideLabel ? label : undefined}
      aria-labelledby={hideLabel ? undefined : `${id}-label`}
      aria-required={required}
      aria-invalid={error !== undefined}
      aria-describedby={error ? `${id}-message` : undefined}
      data-testid={testId}
    >
      {!hideLabel && (
        <span id={`${id}-label`} className={styles.label}>
          <FieldLabel text={label} required={required} />
        </span>
      )}
      <div className={row ? styles.row : undefined}>
        {options.map((option) => (
          <Choice key={String(option.value)} label={option.label} detail={option.detail}>
            <input
              type="radio"
              name={id}
              className={styles.radio}
              checked={option.value === value}
              onChange={() => onChange(option.value)}
              disabled={disabled || option.disabled}
              data-testid={option.testId}
            />
            {option.picture}
          </Choice>
        ))}
      </div>
      <FieldMessage id={`${id}-message`} error={error} />
    </div>
  );
}
