import { mdiEye, mdiEyeOff } from '@mdi/js';
import { useState } from 'react';
import { IconButton } from '../actions/icon-button.tsx';
import { TextField, type TextFieldProps } from './text-field.tsx';

interface PasswordFieldProps
  extends Pick<
    TextFieldProps,
    'label' | 'value' | 'onChange' | 'error' | 'helper' | 'required' | 'maxLength' | 'testId'
  > {
  /** A password that is being chosen: the device offers to make one and to remember it. */
  isNew?: boolean;
  /** It comes from `form.secret('password')`, which keeps it nowhere. */
  isSecret: true;
  autoFocus?: boolean;
}

/** A password, hidden until the eye is pressed. */
export function PasswordField({ isNew = false, isSecret: _, ...field }: PasswordFieldProps) {
  const [shown, setShown] = useState(false);
  return (
    <TextField
      {...field}
      type={shown ? 'text' : 'password'}
      autoComplete={isNew ? 'new-password' : 'current-password'}
      dir="ltr"
      // Somebody may have chosen one with them.
      keepsMarks
      // A phone's keyboard would begin one that shows with a capital.
      autoCapitalize="none"
      // Some browsers send what they check to a server.
      spellCheck={false}
      end={
        <IconButton label={field.label} icon={shown ? mdiEyeOff : mdiEye} onPress={() => setShown(!shown)} />
      }
    />
  );
}
