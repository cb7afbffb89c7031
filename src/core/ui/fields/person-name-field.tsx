import { TextField, type TextFieldProps } from './text-field.tsx';

/**
 * Somebody's name. Phones begin each word with a capital, and barcode scanners cannot type into it.
 *
 *     <PersonNameField {...form.field('name')} label={t(texts.name)} required />
 */
export function PersonNameField(props: Omit<TextFieldProps, 'lines' | 'autoCapitalize' | 'keepsCodes'>) {
  return <TextField {...props} autoCapitalize="words" keepsCodes={false} />;
}
