import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { parsePercent } from '#core/money/percent.ts';
import type { TypedNumber } from '#core/money/typed-number.ts';
import { TextField, type TextFieldProps } from './text-field.tsx';
import { useTypedNumber } from './use-typed-number.ts';

const invalidPercent = text('Pourcentage invalide.', 'Invalid percentage.', 'نسبة غير صالحة.');

interface PercentFieldProps
  extends Omit<TextFieldProps, 'value' | 'onChange' | 'end' | 'lines' | 'type' | 'dir' | 'accept'> {
  /** In basis points: 12.5 % is 1250. Pass on what `onChange` gives, including `invalid`. */
  value: TypedNumber;
  onChange: (basisPoints: TypedNumber) => void;
  /** Writes the sign after the label, not beside the number. */
  unitInLabel?: boolean;
}

/**
 * A percentage. If the text is no percentage, the field says so.
 *
 *     <PercentField {...form.field('marginBp')} label={t(texts.margin)} required />
 */
export function PercentField({ value, onChange, unitInLabel, ...field }: PercentFieldProps) {
  const t = useText();
  const input = useTypedNumber({ value, onChange, read: parsePercent, write: editablePercent });
  return (
    <TextField
      {...field}
      value={input.text}
      onChange={input.type}
      onBlur={() => {
        input.leave();
        field.onBlur?.();
      }}
      error={field.error ?? (input.invalid ? t(invalidPercent) : undefined)}
      {...(unitInLabel ? { label: `${field.label} (%)` } : { end: '%' })}
      inputMode="decimal"
      dir="ltr"
      figures
    />
  );
}

/** `2550` as `25.50`, `3000` as `30`. */
function editablePercent(basisPoints: number): string {
  return (basisPoints / 100).toFixed(basisPoints % 100 === 0 ? 0 : 2);
}
