import { useText } from '#core/l10n/language.ts';
import { parseQuantity } from '#core/money/quantity.ts';
import type { TypedNumber } from '#core/money/typed-number.ts';
import { notWholeNumber } from './field-errors.ts';
import { TextField, type TextFieldProps } from './text-field.tsx';
import { useTypedNumber } from './use-typed-number.ts';

interface QuantityFieldProps
  extends Omit<TextFieldProps, 'value' | 'onChange' | 'lines' | 'type' | 'dir' | 'accept'> {
  /** Pass on what `onChange` gives, including `invalid`, so that unreadable input is never lost. */
  value: TypedNumber;
  onChange: (quantity: TypedNumber) => void;
  /**
   * Reads a sign: for corrections of stock, `-1`, `+2`, and where people should hear that a quantity is too low rather than no
   * whole number. There, `inputMode="numeric"` keeps the number pad.
   */
  signed?: boolean;
}

/**
 * A whole number. If the text is none, the field says so.
 *
 *     <QuantityField label={t(texts.quantity)} value={quantity} onChange={setQuantity} required />
 */
export function QuantityField({ value, onChange, signed = false, ...field }: QuantityFieldProps) {
  const t = useText();
  const input = useTypedNumber({
    value,
    onChange,
    read: (text) => parseQuantity(text, { signed }),
    write: String,
  });
  return (
    <TextField
      {...field}
      value={input.text}
      onChange={input.type}
      onBlur={() => {
        input.leave();
        field.onBlur?.();
      }}
      error={field.error ?? (input.invalid ? t(notWholeNumber) : undefined)}
      // A phone's number pad has no signs.
      inputMode={field.inputMode ?? (signed ? 'text' : 'numeric')}
      dir="ltr"
      figures
    />
  );
}
