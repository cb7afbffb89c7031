import { toLatinDigits } from '#core/l10n/digits.ts';
import { TextField, type TextFieldProps } from '#core/ui/fields/text-field.tsx';
import styles from './digits-field.module.css';

interface DigitsFieldProps
  extends Pick<
    TextFieldProps,
    | 'label'
    | 'value'
    | 'onChange'
    | 'error'
    | 'required'
    | 'disabled'
    | 'readOnly'
    | 'autoFocus'
    | 'autoComplete'
    | 'onEnter'
    | 'testId'
  > {
  /** The highest number of digits. */
  length: number;
  /** Hides the digits, as for a PIN: `{...form.secret('pin')}`. */
  isSecret?: true;
}

/** A field for a short code. Arabic digits are accepted as well. */
export function DigitsField({ length, isSecret, onChange, ...field }: DigitsFieldProps) {
  return (
    <div className={styles.digits}>
      <TextField
        {...field}
        onChange={(digits) => onChange(digits.slice(0, length))}
        write={toLatinDigits}
        masked={isSecret}
        placeholder={isSecret ? undefined : '•'.repeat(length)}
        inputMode="numeric"
        accept={/[\d٠-٩]/}
        dir="ltr"
      />
    </div>
  );
}
