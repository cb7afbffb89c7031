import styles from './native-picker.module.css';
import field from './text-field.module.css';

interface NativePickerProps {
  id: string;
  type: 'date' | 'time';
  value: string;
  /** The value in the app's language; the device writes it in its own. */
  shown: string;
  onChange: (value: string) => void;
  min?: string | undefined;
  max?: string | undefined;
  required?: boolean | undefined;
  disabled?: boolean | undefined;
  error?: string | undefined;
  testId?: string | undefined;
}

/** The device's own picker, which lies unseen over the written value. */
export function NativePicker({ id, shown, onChange, required, error, testId, ...input }: NativePickerProps) {
  return (
    <>
      <span className={field.control} aria-hidden="true">
        {shown}
      </span>
      <input
        {...input}
        id={id}
        className={styles.input}
        onChange={(event) => event.target.value && onChange(event.target.value)}
        onClick={(event) => event.currentTarget.showPicker()}
        aria-required={required}
        aria-invalid={error !== undefined}
        aria-describedby={`${id}-message`}
        data-testid={testId}
      />
    </>
  );
}
