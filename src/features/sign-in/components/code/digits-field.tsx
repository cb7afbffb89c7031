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
  /** The most digits that it takes. */
  length: number;
  /** Hides them, as those of a PIN: `{...form.secret('pin')}`. */
  isSecret?: true;
}

/** A short code. Digits of an Arabic keyboard count like any others. */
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
