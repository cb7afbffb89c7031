import { mdiEye, mdiEyeOff } from '@mdi/js';
import { useState } from 'react';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { IconButton } from '../actions/icon-button.tsx';
import { TextField, type TextFieldProps } from './text-field.tsx';

const showPassword = text('Afficher le mot de passe', 'Show the password', 'إظهار كلمة المرور');
const hidePassword = text('Masquer le mot de passe', 'Hide the password', 'إخفاء كلمة المرور');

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
  const t = useText();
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
        <IconButton
          label={t(shown ? hidePassword : showPassword)}
          icon={shown ? mdiEyeOff : mdiEye}
          onPress={() => setShown(!shown)}
        />
      }
    />
  );
}
