import type { ReactNode } from 'react';
import { Icon } from '../icon.tsx';
import { FieldLabel } from './field-label.tsx';
import { FieldMessage } from './field-message.tsx';
import field from './text-field.module.css';

export interface PickerProps {
  label: string;
  error?: string | undefined;
  helper?: string | undefined;
  required?: boolean;
  disabled?: boolean;
  testId?: string;
}

interface PickerBoxProps extends PickerProps {
  /** The control's id. Its label and message have the same id with `-label` and `-message`. */
  id: string;
  icon: string;
  filled: boolean;
  /** The control. */
  children: ReactNode;
}

/** Makes a control that opens a picker look like a text field. */
export function PickerBox({ id, icon, filled, children, ...props }: PickerBoxProps) {
  const { label, error, helper, required, disabled } = props;
  const box = [
    field.box,
    error !== undefined && field.invalid,
    disabled && field.disabled,
    filled && field.raised,
  ];
  return (
    <div className={field.field}>
      <div className={box.filter(Boolean).join(' ')}>
        {children}
        <label id={`${id}-label`} htmlFor={id} className={field.label}>
          <FieldLabel text={label} required={required} />
        </label>
        <Icon path={icon} />
      </div>
      <FieldMessage id={`${id}-message`} error={error} helper={helper} />
    </div>
  );
}
