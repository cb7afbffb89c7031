import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { Checkbox } from '#core/ui/fields/checkbox.tsx';
import type { FormFields } from '#core/ui/form/form-fields.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import type { CaseCollection } from '../../data/collect/case-collection.ts';
import { confirmOverpayment, overpaymentKept } from './texts.ts';

interface AgreeToOverpaymentProps {
  form: FormFields<CaseCollection>;
  overpayment: number;
}

/** Says that the customer pays too much, which has to be confirmed. */
export function AgreeToOverpayment({ form, overpayment }: AgreeToOverpaymentProps) {
  const t = useText();
  const format = useFormats();
  return (
    <Stack gap={2}>
      <Note size="m">{t(overpaymentKept, { amount: format.money(overpayment) })}</Note>
      <Checkbox
        // The confirmation holds for the amount that was shown. A higher one has to be confirmed again.
        checked={overpayment <= form.values.agreedOverpayment}
        onChange={(agrees) => form.change({ agreedOverpayment: agrees ? overpayment : 0 })}
        error={form.error('agreedOverpayment')}
        label={t(confirmOverpayment)}
        testId="payment-overpayment-confirm"
      />
    </Stack>
  );
}
