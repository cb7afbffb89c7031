import { toLatinDigits } from '#core/l10n/digits.ts';
import { useFieldScanner } from '../scan/use-field-scanner.ts';
import { TextField, type TextFieldProps } from './text-field.tsx';

/**
 * A code that is typed or scanned, such as a serial number. Scanned again, it takes the place of what was there.
 *
 *     <CodeField {...form.field('sku')} label={t(partFields.sku)} />
 */
export function CodeField(props: Omit<TextFieldProps, 'lines' | 'dir' | 'spellCheck' | 'autoCapitalize'>) {
  return (
    <div onKeyDownCapture={useFieldScanner(props.onChange)}>
      <TextField
        {...props}
        // It is looked for as labels print it, whatever keyboard or message it comes from.
        write={toLatinDigits}
        dir="ltr"
        autoCapitalize="none"
        spellCheck={false}
      />
    </div>
  );
}
