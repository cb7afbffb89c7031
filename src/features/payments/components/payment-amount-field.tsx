import type { ComponentProps } from 'react';
import { useText } from '#core/l10n/language.ts';
import { shopCurrencyProvider } from '#core/money/currency.ts';
import { useWatch } from '#core/providers/react.tsx';
import { AmountField } from '#core/ui/fields/amount-field.tsx';
import { amount, wholeDinars } from '../texts.ts';

type Props = Omit<ComponentProps<typeof AmountField>, 'label' | 'required' | 'helper'> & { label?: string };

/** The amount of a payment or refund. In dinars it takes no centimes: there are no such coins. */
export function PaymentAmountField({ label, ...field }: Props) {
  const t = useText();
  const isDinars = useWatch(shopCurrencyProvider) === 'DZD';
  return (
    <AmountField
      {...field}
      label={label ?? t(amount)}
      helper={isDinars ? t(wholeDinars) : undefined}
      required
    />
  );
}
