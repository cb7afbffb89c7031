import { mdiEye, mdiEyeOff } from '@mdi/js';
import { useState } from 'react';
import { IconButton } from '../actions/icon-button.tsx';
import { TextField, type TextFieldProps } from './text-field.tsx';

interface PasswordFieldProps
  extends Pick<
    TextFieldProps,
    'label' | 'value' | 'onChange' | 'error' | 'helper' | 'required' | 'maxLength' | 'testId'
  > {
  /** For a new password: the device offers to generate and remember it. */
  isNew?: boolean;
  /** Use `form.secret('password')`, which never stores the value. */
  isSecret: true;
  autoFocus?: boolean;
}

/** A password, hidden unless the eye button is pressed. */
export function PasswordField({ isNew = false, isSecret: _, ...field }: PasswordFieldProps) {
  const [shown, setShown] = useState(false);
  return (
    <TextField
      {...field}
      type={shown ? 'text' : 'password'}
      autoComplete={isNew ? 'new-password' : 'current-password'}
      dir="ltr"
      // Direction marks can be part of an existing password.
      keepsMarks
      // Otherwise a phone would start a visible password with a capital.
      autoCapitalize="none"
      // Some browsers send the text to a server to check it.
      spellCheck={false}
      end={
        <IconButton label={field.label} icon={shown ? mdiEyeOff : mdiEye} onPress={() => setShown(!shown)} />
      }
    />
  );
}
