/*
 * Lists the counts, amounts and visit dates of a customer profile as labelled facts. Nothing is
 * fetched or summed here: the figures come from the profile, and the formatting follows the
 * current language. The one decision is whether a separate line for debts is needed beside the
 * balance.
 */
import { repairsOpenAndAll } from '#core/l10n/counts/customers.ts';
import { owes } from '#core/l10n/customer-money.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { Fact, Facts } from '#core/ui/figures/facts.tsx';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import type { CustomerProfile } from '../../data/customer-profile.ts';
import * as texts from './texts.ts';

/** Figures about a customer's repairs and payments, as the server has counted them. */
export function SummaryCard({ customer }: { customer: CustomerProfile }) {
  const t = useText();
  const format = useFormats();
  // Compares with null and not by truthiness, so an instant of 0 is still formatted as a date. A
  // customer without visits reads "— / —".
  const day = (instant: number | null) => (instant === null ? '—' : format.date(instant));
  const { openCasesCount: open, casesCount: all, balanceCache: balance, debtTotal: debts } = customer;
  // The debt line appears only when it says more than the balance does. With debts of 5000 and a
  // balance of 3000 it is shown; with both at 5000 it would repeat the balance and is left out.
  // Debts of 0 with a balance of -2000 give 0 > 0, so nothing is shown.
  return (
    <Section title={t(texts.summary)} testId="customer-summary">
      <Facts>
        <Fact label={t(texts.repairs)}>{t(repairsOpenAndAll, { open, all })}</Fact>
        <Fact label={t(texts.totalBilled)}>
          <MoneyText amount={customer.totalBilledCache} />
        </Fact>
        <Fact label={t(texts.totalPaid)}>
          <MoneyText amount={customer.totalPaidCache} />
        </Fact>
        <Fact label={t(texts.balance)}>
          <MoneyText amount={balance} tone="signed" />
        </Fact>
        {/* A deposit for another repair hides a debt in the balance. */}
        {debts > Math.max(0, balance) && (
          <Fact label={t(owes)}>
            <MoneyText amount={debts} tone="debt" />
          </Fact>
        )}
        <Fact label={t(texts.averageTicket)}>
          <MoneyText amount={customer.averageTicket} />
        </Fact>
        <Fact label={t(texts.visits)}>{`${day(customer.firstVisitAt)} / ${day(customer.lastVisitAt)}`}</Fact>
        <Fact label={t(texts.reopenings)}>{format.quantity(customer.reopenCount)}</Fact>
      </Facts>
    </Section>
  );
}
