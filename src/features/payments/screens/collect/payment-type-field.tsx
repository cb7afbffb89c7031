/*
 * Offers the payment types that a person may choose as a row of chips and reports a tap to the
 * parent, which holds the value. The label tells whether the type follows the amount, and a helper
 * explains a deposit where it would become credit.
 */
import { type PaymentType, paymentTypes } from '#core/codes/payments.ts';
import { useText } from '#core/l10n/language.ts';
import { Chip } from '#core/ui/chips/chip.tsx';
import { FieldGroup } from '#core/ui/fields/field-group.tsx';
import { type as typeLabel } from '../../texts.ts';
import { automaticType, depositExplained } from './texts.ts';

/**
 * The order here is the order of the chips. `as const` keeps the literal types, so each entry can
 * be looked up in `paymentTypes.labels`.
 */
const typesToChoose = ['deposit', 'partial', 'final'] as const;

interface PaymentTypeFieldProps {
  value: PaymentType;
  /** Nobody has chosen the type: it follows the amount. */
  isAutomatic: boolean;
  /** Nothing is owed yet, so a deposit is a credit on the repair. */
  isCredit: boolean;
  onChange: (type: PaymentType) => void;
}

export function PaymentTypeField({ value, isAutomatic, isCredit, onChange }: PaymentTypeFieldProps) {
  const t = useText();
  return (
    <FieldGroup
      label={t(isAutomatic ? automaticType : typeLabel)}
      helper={value === 'deposit' && isCredit ? t(depositExplained) : undefined}
    >
      {typesToChoose.map((type) => (
        <Chip
          key={type}
          label={t(paymentTypes.labels[type])}
          selected={type === value}
          onToggle={() => onChange(type)}
          testId={`payment-type-${type}`}
        />
      ))}
    </FieldGroup>
  );
}
