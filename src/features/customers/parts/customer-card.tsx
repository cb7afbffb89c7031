/*
 * Shows a customer's name above a line with their phone, repair counts and last visit, and adds
 * the balance unless it is zero.
 */
import { repairsOpenAndAll } from '#core/l10n/counts/customers.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import type { CustomerSummary } from '../data/customer-list.ts';
import styles from './customer-card.module.css';
import { CustomerName } from './customer-name.tsx';

/** One customer at a glance, on a phone. */
export function CustomerCard({ customer }: { customer: CustomerSummary }) {
  const t = useText();
  const format = useFormats();
  const { primaryPhone, openCasesCount, casesCount, lastVisitAt, balance } = customer;
  // Parts without a value end up as null, empty or false, and the filter below drops them before
  // joining, so no separator is left dangling. With neither a phone nor a visit, the repair counts
  // stand alone.
  const known = [
    primaryPhone && format.phone(primaryPhone),
    t(repairsOpenAndAll, { open: openCasesCount, all: casesCount }),
    lastVisitAt !== null && format.date(lastVisitAt),
  ];
  return (
    <div className={styles.card}>
      <CustomerName customer={customer} />
      <div className={styles.line}>
        <span className={styles.known}>{known.filter(Boolean).join(' · ')}</span>
        {balance !== 0 && <MoneyText amount={balance} tone="signed" />}
      </div>
    </div>
  );
}
