import { repairsOpenAndAll } from '#core/l10n/counts/customers.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { LabelValueRow } from '#core/ui/figures/label-value-row.tsx';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import type { CustomerProfile } from '../../data/customer-profile.ts';
import * as texts from './texts.ts';

/** The customer's history with the shop in a few figures, as the server counts them. */
export function SummaryCard({ customer }: { customer: CustomerProfile }) {
  const t = useText();
  const format = useFormats();
  const day = (instant: number | null) => (instant === null ? '—' : format.date(instant));
  const { openCasesCount: open, casesCount: all } = customer;
  return (
    <Section title={t(texts.summary)} testId="customer-summary">
      <Stack gap={2}>
        <LabelValueRow label={t(texts.repairs)} value={t(repairsOpenAndAll, { open, all })} />
        <LabelValueRow
          label={t(texts.totalBilled)}
          value={<MoneyText amount={customer.totalBilledCache} />}
        />
        <LabelValueRow label={t(texts.totalPaid)} value={<MoneyText amount={customer.totalPaidCache} />} />
        <LabelValueRow
          label={t(texts.balance)}
          value={<MoneyText amount={customer.balanceCache} tone="signed" />}
        />
        <LabelValueRow label={t(texts.averageTicket)} value={<MoneyText amount={customer.averageTicket} />} />
        <LabelValueRow
          label={t(texts.visits)}
          value={`${day(customer.firstVisitAt)} / ${day(customer.lastVisitAt)}`}
        />
        <LabelValueRow label={t(texts.reopenings)} value={format.quantity(customer.reopenCount)} />
      </Stack>
    </Section>
  );
}
