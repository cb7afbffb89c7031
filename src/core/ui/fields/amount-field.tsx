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
  /** In centimes. Pass on what `onChange` gives, including `invalid`, so that unreadable input is never lost. */
  value: TypedNumber;
  onChange: (centimes: TypedNumber) => void;
  /** The shop's currency by default. */
  currency?: Currency;
  /** Names the currency after the label, not beside the amount. */
  unitInLabel?: boolean;
}

/**
 * An amount of money. If the text is no amount, the field says so.
 *
 *     <AmountField label={t(texts.price)} value={price} onChange={setPrice} required error={errors.price} />
 */
export function AmountField(props: AmountFieldProps) {
  const { value, onChange, currency, centimes, plain, unitInLabel, ...field } = props;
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
      {...(unitInLabel
        ? { label: `${field.label} (${currencySymbol(rules.currency, language)})` }
        : currencyBeside(rules))}
      value={input.text}
      onChange={input.type}
      onBlur={() => {
        input.leave();
        field.onBlur?.();
      }}
      error={field.error ?? (input.invalid ? t(centimes ? invalidExactAmount : invalidAmount) : undefined)}
      inputMode={takesCentimes(rules) ? 'decimal' : 'numeric'}
      dir="ltr"
      figures="money"
    />
  );
}

/** The currency for an amount field, on the correct side. */
export function currencyBeside({
  currency,
  language,
}: Pick<AmountRules, 'currency' | 'language'>): Pick<TextFieldProps, 'start' | 'end'> {
  // Amounts run from left to right in Arabic too, so the currency changes sides there.
  const isAtStart = symbolComesFirst(currency, language) !== (language === 'ar');
  return { [isAtStart ? 'start' : 'end']: currencySymbol(currency, language) };
}
