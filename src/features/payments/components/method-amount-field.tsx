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

/**
 * How much of a sale is paid by one method, if the customer pays in several ways. It shows its own mistakes, without a
 * form.
 */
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
