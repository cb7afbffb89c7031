/*
 * Shows what is still owed, with sales on credit first and unpaid repairs below, for all customers
 * or for one. It opens through showOverDashboard, so that somebody who leaves for a sale or a
 * repair finds it open on return. The two parts load separately, and either can be absent without
 * affecting the other.
 */
import { isolate, joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { mayOpenProvider } from '#core/navigation/may-open.ts';
import type { Container } from '#core/providers/index.ts';
import { useWatch } from '#core/providers/react.tsx';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { ModalScaffold } from '#core/ui/modal/modal-scaffold.tsx';
import { salePath } from '#features/sales/index.ts';
import { repairSetProvider } from '../../data/dashboard/repair-sets.ts';
import { unpaidSalesProvider } from '../../data/dashboard/unpaid.ts';
import { showOverDashboard, useOpenEntry } from './list-over-dashboard.tsx';
import { RepairsOfSet } from './repairs-dialog.tsx';
import { salesOnCredit } from './texts.ts';

/** Opens the list of unpaid sales and repairs, of all customers or of one. */
export function showUnpaid(container: Container, title: string, customerId?: string | null): void {
  showOverDashboard(container, <UnpaidDialog title={title} customerId={customerId} />);
}

/**
 * The key is required though its value may be undefined, so that no component on the way can
 * forget to pass the customer on and show the debts of everybody.
 */
interface UnpaidProps {
  customerId: string | null | undefined;
}

function UnpaidDialog({ title, customerId }: UnpaidProps & { title: string }) {
  const set = { of: 'unpaid', customerId } as const;
  // Read only for the count, to leave out an empty list. The test below is for exactly 0: while
  // the count is unknown, the list is shown and can report its own state.
  const repairs = useWatch(repairSetProvider({ set, limit: 0 })).data;
  return (
    <ModalScaffold title={title}>
      <Stack gap={4}>
        <UnpaidSales customerId={customerId} />
        {repairs?.count !== 0 && <RepairsOfSet set={set} />}
      </Stack>
    </ModalScaffold>
  );
}

function UnpaidSales({ customerId }: UnpaidProps) {
  const t = useText();
  const format = useFormats();
  const open = useOpenEntry();
  // Asked for the path of each sale, so a sale that the member may not open still shows its amount
  // but has no link.
  const mayOpen = useWatch(mayOpenProvider);
  const sales = useWatch(unpaidSalesProvider(customerId)).data ?? [];
  // Also the case while the sales load or if they cannot be read, so the heading appears only
  // together with rows.
  if (sales.length === 0) return null;
  return (
    <Section title={t(salesOnCredit)} testId="dashboard-unpaid-sales">
      {sales.map(({ id, number, customerName, soldAt, owed }) => (
        <SectionRow
          key={id}
          label={isolate(number)}
          detail={joinFacts([customerName, format.date(soldAt)])}
          end={<MoneyText amount={owed} tone="debt" />}
          onPress={mayOpen(salePath(id)) ? () => open(salePath(id)) : undefined}
        />
      ))}
    </Section>
  );
}
