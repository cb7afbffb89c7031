import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useWatch } from '#core/providers/index.ts';
import { Checkbox } from '#core/ui/fields/checkbox.tsx';
import { Totals } from '#core/ui/figures/totals.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import type { CaseSummary } from '../../../data/case-summary.ts';
import { debtRestrictedSetting } from '../../../data/workflow/workflow-settings.ts';
import type { HandOverFormFields } from './hand-over-fields.tsx';
import type { amountsDue } from './hand-over-form.ts';
import * as texts from './texts.ts';

interface PaymentFieldsProps {
  repair: CaseSummary;
  amounts: ReturnType<typeof amountsDue>;
  form: HandOverFormFields;
}

/** What is left to pay is collected, or left open knowingly. */
export function PaymentFields({ amounts, form }: PaymentFieldsProps) {
  const t = useText();
  const format = useFormats();
  const { billed, paid, remaining } = amounts;
  const isRestricted = useWatch(debtRestrictedSetting);
  const mayLeaveDebt = useWatch(currentPermissionsProvider).has('cases.close_with_debt') || !isRestricted;
  return (
    <Section title={t(texts.payment)}>
      <Stack>
        <Totals
          totals={[
            { label: t(texts.billed), amount: billed },
            { label: t(texts.paid), amount: paid },
            { label: t(texts.remaining), amount: remaining, sum: true, testId: 'handover-remaining' },
          ]}
        />
        {remaining > 0 ? (
          <Checkbox
            {...form.box('leavesDebt')}
            label={t(texts.leaveDebt)}
            detail={mayLeaveDebt ? format.money(remaining) : t(texts.permissionRequired)}
            disabled={!mayLeaveDebt}
            testId="handover-leave-debt"
          />
        ) : (
          <Note>{t(texts.settled)}</Note>
        )}
      </Stack>
    </Section>
  );
}
