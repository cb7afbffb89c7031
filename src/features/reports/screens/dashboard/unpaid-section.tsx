import { customerCount } from '#core/l10n/counts/customers.ts';
import { repairCount } from '#core/l10n/counts/repairs.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer } from '#core/providers/react.tsx';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import { unpaidProvider } from '../../data/dashboard/unpaid.ts';
import { FigureSection } from './figure-section.tsx';
import { showRepairs } from './repairs-dialog.tsx';
import * as texts from './texts.ts';

/** What customers owe, and who owes most. */
export function UnpaidSection() {
  const t = useText();
  const container = useContainer();
  return (
    <FigureSection title={t(texts.unpaid)} figure={unpaidProvider} testId="dashboard-unpaid">
      {({ total, customers, debtors }) =>
        total === 0 ? (
          <Note size="m">{t(texts.noUnpaid)}</Note>
        ) : (
          <>
            <SectionRow
              label={t(texts.totalDue)}
              detail={t(customerCount, { count: customers })}
              end={<MoneyText amount={total} />}
              onPress={() => showRepairs(container, { of: 'unpaid' }, t(texts.unpaid))}
              testId="dashboard-total-due"
            />
            {debtors.map(({ customerId, name, balance, repairs }) => (
              <SectionRow
                key={customerId}
                label={name ?? ''}
                detail={t(repairCount, { count: repairs })}
                end={<MoneyText amount={balance} />}
                onPress={() => showRepairs(container, { of: 'unpaid', customerId }, name ?? t(texts.unpaid))}
                testId={`dashboard-debtor-${customerId}`}
              />
            ))}
          </>
        )
      }
    </FigureSection>
  );
}
