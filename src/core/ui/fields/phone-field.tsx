import { TextField, type TextFieldProps } from './text-field.tsx';

const MOST_CHARACTERS = 20;

/**
 * A phone number as typed. `parsePhone` checks it.
 *
 *     <PhoneField label={t(texts.phone)} value={phone} onChange={setPhone} error={errors.phone} />
 */
export function PhoneField(
  field: Omit<TextFieldProps, 'lines' | 'type' | 'dir' | 'accept' | 'maxLength' | 'keepsCodes'>,
) {
  return (
    <TextField
      placeholder="0555 12 34 56"
      {...field}
      maxLength={MOST_CHARACTERS}
      type="tel"
      accept={/[\d٠-٩۰-۹+ ]/}
      dir="ltr"
      keepsCodes={false}
    />
  );
}
