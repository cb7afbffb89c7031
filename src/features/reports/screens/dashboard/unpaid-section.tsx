/*
 * Shows the total that customers owe, followed by a row for each debtor that the figure lists.
 * FigureSection supplies the total, the number of customers and the debtors from one read. Each
 * row opens the dialog of unpaid sales and repairs: the total without a customer, and a debtor
 * with the id that limits it to that customer.
 */
import { customerCount } from '#core/l10n/counts/customers.ts';
import { repairCount } from '#core/l10n/counts/repairs.ts';
import { saleCount } from '#core/l10n/counts/sales.ts';
import { joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer } from '#core/providers/react.tsx';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import { unpaidProvider } from '../../data/dashboard/unpaid.ts';
import { FigureSection } from './figure-section.tsx';
import * as texts from './texts.ts';
import { showUnpaid } from './unpaid-dialog.tsx';

/** The total that customers owe, and those who owe most. */
export function UnpaidSection() {
  const t = useText();
  const container = useContainer();
  // A total of 0 replaces all rows with the note. In a debtor's row, a kind of debt with a count
  // of 0 is left out, so 2 repairs and 0 sales mention only the repairs. A debtor without a name
  // gets an empty label, and the dialog then takes the title of the section.
  return (
    <FigureSection title={t(texts.unpaid)} figure={unpaidProvider} testId="dashboard-unpaid">
      {({ total, customers, debtors }) =>
        total === 0 ? (
          <Note size="m">{t(texts.noUnpaid)}</Note>
        ) : (
          <>
            <SectionRow
              label={t(texts.totalDue)}
              detail={joinFacts([t(customerCount, { count: customers }), t(texts.withOpenRepairs)])}
              end={<MoneyText amount={total} />}
              onPress={() => showUnpaid(container, t(texts.unpaid))}
              testId="dashboard-total-due"
            />
            {debtors.map(({ customerId, name, balance, repairs, sales }) => (
              <SectionRow
                key={customerId}
                label={name ?? ''}
                detail={joinFacts([
                  repairs > 0 && t(repairCount, { count: repairs }),
                  sales > 0 && t(saleCount, { count: sales }),
                ])}
                end={<MoneyText amount={balance} />}
                onPress={() => showUnpaid(container, name ?? t(texts.unpaid), customerId)}
                testId={`dashboard-debtor-${customerId}`}
              />
            ))}
          </>
        )
      }
    </FigureSection>
  );
}
