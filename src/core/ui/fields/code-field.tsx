import { toLatinDigits } from '#core/l10n/digits.ts';
import { useFieldScanner } from '../scan/use-field-scanner.ts';
import { TextField, type TextFieldProps } from './text-field.tsx';

/**
 * A code that is typed or scanned, such as a serial number. A new scan replaces the old value.
 *
 *     <CodeField {...form.field('sku')} label={t(partFields.sku)} />
 */
export function CodeField(props: Omit<TextFieldProps, 'lines' | 'dir' | 'spellCheck' | 'autoCapitalize'>) {
  return (
    <div onKeyDownCapture={useFieldScanner(props.onChange)}>
      <TextField
        {...props}
        // Digits are stored in Latin form, as on labels, so that searches find the code.
        write={toLatinDigits}
        dir="ltr"
        autoCapitalize="none"
        spellCheck={false}
      />
    </div>
  );
}
