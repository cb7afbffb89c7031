import { type PaymentMethod, paymentMethods } from '#core/codes/payments.ts';
import { useText } from '#core/l10n/language.ts';
import type { TypedNumber } from '#core/money/typed-number.ts';
import { AmountField } from '#core/ui/fields/amount-field.tsx';
import { missing, wrongAmount } from '#core/ui/form/checks.ts';
import { useProblemText } from '#core/ui/form/use-problem-text.ts';

interface MethodAmountFieldProps {
  method: PaymentMethod;
  value: TypedNumber;
  onChange: (amount: TypedNumber) => void;
  testId?: string;
}

/** What of a sale is paid by one method, where a customer pays in several ways. Says itself what is wrong with it. */
export function MethodAmountField({ method, value, ...field }: MethodAmountFieldProps) {
  const t = useText();
  const say = useProblemText();
  const problem = missing(value) ?? wrongAmount(value, { mayBeZero: true });
  return (
    <AmountField
      {...field}
      value={value}
      label={t(paymentMethods.labels[method])}
      error={problem && say(problem)}
      required
      plain
    />
  );
}
