/*
 * Sums up one customer as a card: the name, a line of facts and an amount. The caller chooses the
 * amount, so the same card serves the plain list and the search for debts.
 */
import { repairsOpenAndAll } from '#core/l10n/counts/customers.ts';
import { joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import { ListCard } from '#core/ui/list/list-card.tsx';
import { CustomerName } from '../../components/customer-name.tsx';
import type { CustomerSummary } from '../../data/customer-list.ts';

interface CustomerCardProps {
  customer: CustomerSummary;
  /** Their balance or their debts. */
  amount: number;
}

/** One customer in the list on a phone. */
export function CustomerCard({ customer, amount }: CustomerCardProps) {
  const t = useText();
  const format = useFormats();
  const { primaryPhone, openCasesCount, casesCount, lastVisitAt } = customer;
  // The phone and the last visit give way to an empty value if unknown. The repairs are always
  // stated, even when there are none.
  const known = [
    primaryPhone && format.phone(primaryPhone),
    t(repairsOpenAndAll, { open: openCasesCount, all: casesCount }),
    lastVisitAt !== null && format.date(lastVisitAt),
  ];
  // An amount of zero is left out, so only customers with something open show a figure.
  return (
    <ListCard
      title={<CustomerName customer={customer} />}
      details={joinFacts(known)}
      end={amount !== 0 && <MoneyText amount={amount} tone="signed" />}
    />
  );
}
