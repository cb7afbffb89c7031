/*
 * Draws a row of native radio buttons, one per option, and checks the one whose value is the
 * current value. The caller owns the state: picking a segment passes its value to `onChange`, and
 * the mark moves once the caller hands that value back. An error message below the group is tied
 * to it through an id.
 */
import { useId } from 'react';
import { Icon } from '../icon.tsx';
import { FieldMessage } from './field-message.tsx';
import type { Option } from './option.ts';
import styles from './segmented-choice.module.css';

interface SegmentedChoiceProps<T> {
  /** For screen readers only. */
  label: string;
  /**
   * Compared with `===`, so an object must be the same instance as in `options`. If nothing
   * matches, no segment is checked.
   */
  value: T;
  onChange: (value: T) => void;
  /**
   * Labels must differ from each other, as they are also the React keys.
   */
  options: readonly Option<T>[];
  /** Uses the full width. */
  stretch?: boolean;
  /** For clear icons and little room: the labels become tooltips. */
  iconOnly?: boolean;
  error?: string | undefined;
  disabled?: boolean;
  testId?: string;
}

/**
 * Switches between two to four views or kinds.
 *
 *     <SegmentedChoice label={t(texts.view)} value={view} onChange={setView} options={[
 *       { value: 'chart', label: t(texts.chart) },
 *       { value: 'table', label: t(texts.table) },
 *     ]} />
 */
export function SegmentedChoice<T>(props: SegmentedChoiceProps<T>) {
  const { label, value, onChange, options, stretch, iconOnly, error, disabled, testId } = props;
  // Joins the radios into one group, so that the arrow keys move within it and a second choice on
  // the page stays independent.
  const name = useId();
  return (
    <>
      <div
        role="radiogroup"
        className={stretch ? `${styles.group} ${styles.stretch}` : styles.group}
        aria-label={label}
        aria-invalid={error !== undefined}
        aria-describedby={error ? `${name}-message` : undefined}
        data-testid={testId}
      >
        {options.map((option) => (
          <label
            key={option.label}
            className={styles.segment}
            data-pressable={!(disabled || option.disabled) || undefined}
            data-tooltip={iconOnly ? option.label : undefined}
          >
            <input
              type="radio"
              name={name}
              className={styles.radio}
              checked={option.value === value}
              onChange={() => onChange(option.value)}
              disabled={disabled || option.disabled}
              aria-label={iconOnly ? option.label : undefined}
              data-testid={option.testId}
            />
            {option.icon && <Icon path={option.icon} />}
            {!iconOnly && <span className={styles.label}>{option.label}</span>}
          </label>
        ))}
      </div>
      <FieldMessage id={`${name}-message`} error={error} />
    </>
  );
}
