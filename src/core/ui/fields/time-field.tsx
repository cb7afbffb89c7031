import { mdiClockOutline } from '@mdi/js';
import { useState } from 'react';
import { NativePicker } from './native-picker.tsx';
import type { PickerProps } from './picker-box.tsx';
import { readTime } from './read-time.ts';
import { TextField } from './text-field.tsx';
import { isTouchDevice } from './touch-device.ts';

interface TimeFieldProps extends PickerProps {
  /** `18:30` */
  value: string | undefined;
  /** Called with `undefined` while the text is no time. */
  onChange: (time: string | undefined) => void;
}

/** Unreadable text stays, so that the user sees why the form asks for a time. */
export function TimeField({ value, onChange, ...props }: TimeFieldProps) {
  const [typed, setTyped] = useState<string>();
  if (isTouchDevice()) {
    return (
      <NativePicker
        {...props}
        type="time"
        icon={mdiClockOutline}
        value={value}
        shown={value}
        onChange={onChange}
      />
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
      // What is no time stays, so that its author sees why the form asks for one.
      onBlur={() => value !== undefined && setTyped(undefined)}
      placeholder="18:30"
      inputMode="numeric"
      maxLength={5}
      dir="ltr"
    />
  );
}
