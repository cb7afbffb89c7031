/*
 * Shows who a quote is for in a single row, from the id, name and phone held by the quote itself.
 */
import { mdiAccountOutline } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { customer } from '#core/l10n/words.ts';
import { Icon } from '#core/ui/icon.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import type { QuoteDetail } from '../../data/read/quote-detail.ts';
import { noCustomer, walkIn } from '../../texts.ts';

export function CustomerCard({ quote }: { quote: QuoteDetail }) {
  const t = useText();
  const format = useFormats();
  // The id and the name vary independently. An id with a null name shows a dash, neither of them
  // shows the noCustomer text, and a name without an id also gets the walkIn text at the end.
  const { customerId, customerName, customerPhone } = quote;
  return (
    <Section title={t(customer)} testId="quote-customer-card">
      <SectionRow
        start={<Icon path={mdiAccountOutline} />}
        label={customerName ?? (customerId ? '—' : t(noCustomer))}
        detail={customerPhone && format.phone(customerPhone)}
        end={!customerId && customerName && t(walkIn)}
      />
    </Section>
  );
}
