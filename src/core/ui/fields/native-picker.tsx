import { useId } from 'react';
import styles from './native-picker.module.css';
import { PickerBox, type PickerProps } from './picker-box.tsx';
import field from './text-field.module.css';

interface NativePickerProps extends PickerProps {
  type: 'date' | 'time';
  icon: string;
  value: string | undefined;
  /** The value in the app's language. The device's own picker uses that of the device. */
  shown: string | undefined;
  onChange: (value: string) => void;
  min?: string | undefined;
  max?: string | undefined;
}

/** A field that opens the device's own picker, which lies invisibly above the displayed value. */
export function NativePicker(props: NativePickerProps) {
  const { type, icon, value, shown, onChange, min, max, ...box } = props;
  const id = useId();
  return (
    <PickerBox {...box} id={id} icon={icon} filled={value !== undefined}>
      <span className={field.control} aria-hidden="true">
        {shown}
      </span>
      <input
        id={id}
        className={styles.input}
        type={type}
        value={value ?? ''}
        min={min}
        max={max}
        disabled={box.disabled}
        onChange={(event) => event.target.value && onChange(event.target.value)}
        onClick={(event) => event.currentTarget.showPicker()}
        aria-required={box.required}
        aria-invalid={box.error !== undefined}
        aria-describedby={`${id}-message`}
        data-testid={box.testId}
      />
    </PickerBox>
  );
}
