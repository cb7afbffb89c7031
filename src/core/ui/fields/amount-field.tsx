import { useLanguage, useText } from '#core/l10n/language.ts';
import { type Currency, shopCurrencyProvider } from '#core/money/currency.ts';
import { currencySymbol, symbolComesFirst } from '#core/money/format-money.ts';
import { type AmountRules, editableAmount, parseAmount, takesCentimes } from '#core/money/parse-amount.ts';
import type { TypedNumber } from '#core/money/typed-number.ts';
import { useWatch } from '#core/providers/react.tsx';
import { invalidAmount, invalidExactAmount } from './field-errors.ts';
import { TextField, type TextFieldProps } from './text-field.tsx';
import { useTypedNumber } from './use-typed-number.ts';

interface AmountFieldProps
  extends Pick<AmountRules, 'centimes' | 'plain'>,
    Omit<TextFieldProps, 'value' | 'onChange' | 'start' | 'end' | 'lines' | 'type' | 'dir' | 'accept'> {
  /** Centimes. The form keeps what `onChange` gives, `invalid` too, so that an unreadable amount is never lost. */
  value: TypedNumber;
  onChange: (centimes: TypedNumber) => void;
  /** The shop's, if not said. */
  currency?: Currency;
}

/**
 * An amount of money. It says itself when the text is no amount.
 *
 *     <AmountField label={t(texts.price)} value={price} onChange={setPrice} required error={errors.price} />
 */
export function AmountField({ value, onChange, currency, centimes, plain, ...field }: AmountFieldProps) {
  const t = useText();
  const language = useLanguage();
  const shopCurrency = useWatch(shopCurrencyProvider);
  const rules: AmountRules = {
    language,
    currency: currency ?? shopCurrency,
    centimes,
    plain,
  };
  const input = useTypedNumber({
    value,
    onChange,
    read: (text) => parseAmount(text, rules),
    write: (amount) => editableAmount(amount, rules),
  });
  return (
    <TextField
      {...field}
      {...currencyBeside(rules)}
      value={input.text}
      onChange={input.type}
      onBlur={() => {
        input.leave();
        field.onBlur?.();
      }}
      error={field.error ?? (input.invalid ? t(centimes ? invalidExactAmount : invalidAmount) : undefined)}
      inputMode={takesCentimes(rules) ? 'decimal' : 'numeric'}
      dir="ltr"
      figures
    />
  );
}

/** The currency, on its side of an amount that is being typed. */
export function currencyBeside({
  currency,
  language,
}: Pick<AmountRules, 'currency' | 'language'>): Pick<TextFieldProps, 'start' | 'end'> {
  // The amount is written from left to right in Arabic too, so there its symbol changes sides.
  const isAtStart = symbolComesFirst(currency, language) !== (language === 'ar');
  return { [isAtStart ? 'start' : 'end']: currencySymbol(currency, language) };
}
