import { mdiClockOutline } from '@mdi/js';
import { useId, useState } from 'react';
import { NativePicker } from './native-picker.tsx';
import { PickerBox, type PickerProps } from './picker-box.tsx';
import { readTime } from './read-time.ts';
import { TextField } from './text-field.tsx';
import { isTouchDevice } from './touch-device.ts';

interface TimeFieldProps extends PickerProps {
  /** `18:30` */
  value: string | undefined;
  /** Nothing while what is typed is no time. */
  onChange: (time: string | undefined) => void;
}

/** A time of day, on a clock of 24 hours. */
export function TimeField({ value, onChange, ...props }: TimeFieldProps) {
  const id = useId();
  const [typed, setTyped] = useState<string>();
  if (isTouchDevice()) {
    const { required, disabled, error, testId } = props;
    return (
      <PickerBox {...props} id={id} icon={mdiClockOutline} filled={value !== undefined}>
        <NativePicker
          id={id}
          onChange={onChange}
          required={required}
          disabled={disabled}
          error={error}
          testId={testId}
          type="time"
          value={value ?? ''}
          shown={value ?? ''}
        />
      </PickerBox>
    );
  }
  return (
    <TextField
      {...props}
      value={typed ?? value ?? ''}
      onChange={(text) => {
        setTyped(text);
        onChange(readTime(text));
      }}
      onBlur={() => setTyped(undefined)}
      placeholder="18:30"
      inputMode="numeric"
      maxLength={5}
      dir="ltr"
    />
  );
}
