import { TextField, type TextFieldProps } from './text-field.tsx';

/**
 * Somebody's name. Phones begin each word with a capital.
 *
 *     <PersonNameField {...form.field('name')} label={t(texts.name)} required />
 */
export function PersonNameField(props: Omit<TextFieldProps, 'lines' | 'autoCapitalize'>) {
  return <TextField {...props} autoCapitalize="words" />;
}
