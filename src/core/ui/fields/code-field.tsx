import { useRef } from 'react';
import { toLatinDigits } from '#core/l10n/digits.ts';
import { useScanner } from '../scan/use-scanner.ts';
import { TextField, type TextFieldProps } from './text-field.tsx';

/**
 * A code that is typed or scanned, such as a serial number. A new scan replaces the old value.
 *
 *     <CodeField {...form.field('sku')} label={t(partFields.sku)} />
 */
export function CodeField(props: Omit<TextFieldProps, 'lines' | 'dir' | 'spellCheck' | 'autoCapitalize'>) {
  const box = useRef<HTMLDivElement>(null);
  useScanner(props.onChange, { within: box });
  return (
    <div ref={box}>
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
