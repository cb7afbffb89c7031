import type { PaymentMethod } from '#core/codes/payments.ts';
import { textLimits } from '#core/data/text-limits.ts';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { chequeNumber } from '../texts.ts';

const optionalReference = text('Référence (facultative)', 'Reference (optional)', 'المرجع (اختياري)');
const helpsToTrace = text(
  'Recommandé pour retrouver le virement.',
  'Recommended to trace the transfer.',
  'يُنصح به لتتبّع التحويل.',
);

interface PaymentReferenceFieldProps {
  value: string;
  onChange: (reference: string) => void;
  error: string | undefined;
  /** The chosen method. A cheque needs its number, so then the field is required. */
  method?: PaymentMethod | undefined;
  maxLength?: number;
  testId?: string;
}

/** The number by which the bank or the other side knows a payment, such as that of a cheque. */
export function PaymentReferenceField({
  method,
  maxLength = textLimits.payment.reference,
  ...field
}: PaymentReferenceFieldProps) {
  const t = useText();
  const isCheque = method === 'cheque';
  const isTransfer = method === 'bank_transfer' || method === 'ccp_baridimob';
  return (
    <TextField
      {...field}
      label={t(isCheque ? chequeNumber : optionalReference)}
      required={isCheque}
      helper={isTransfer ? t(helpsToTrace) : undefined}
      maxLength={maxLength}
      keepsCodes
      dir="auto"
    />
  );
}
