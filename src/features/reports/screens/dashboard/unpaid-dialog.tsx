import { isolate, joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { mayOpenProvider } from '#core/navigation/may-open.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import type { Container } from '#core/providers/index.ts';
import { useWatch } from '#core/providers/react.tsx';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { ModalScaffold } from '#core/ui/modal/modal-scaffold.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { salePath } from '#features/sales/index.ts';
import { repairSetProvider } from '../../data/dashboard/repair-sets.ts';
import { unpaidSalesProvider } from '../../data/dashboard/unpaid.ts';
import { RepairsOfSet } from './repairs-dialog.tsx';
import { salesOnCredit } from './texts.ts';

/** Opens the list of unpaid sales and repairs, of all customers or of one. */
export function showUnpaid(container: Container, title: string, customerId?: string | null): void {
  const options = { fullScreenOnPhone: true, sidePanelOnWide: true };
  void showModal(container, <UnpaidDialog title={title} customerId={customerId} />, options);
}

interface UnpaidProps {
  customerId: string | null | undefined;
}

function UnpaidDialog({ title, customerId }: UnpaidProps & { title: string }) {
  const set = { of: 'unpaid', customerId } as const;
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
  const navigator = useNavigator();
  const close = useClose();
  const mayOpen = useWatch(mayOpenProvider);
  const sales = useWatch(unpaidSalesProvider(customerId)).data ?? [];
  if (sales.length === 0) return null;
  const open = (id: string) => {
    close();
    void navigator.push(salePath(id));
  };
  return (
    <Section title={t(salesOnCredit)} testId="dashboard-unpaid-sales">
      {sales.map(({ id, number, customerName, soldAt, owed }) => (
        <SectionRow
          key={id}
          label={isolate(number)}
          detail={joinFacts([customerName, format.date(soldAt)])}
          end={<MoneyText amount={owed} tone="debt" />}
          onPress={mayOpen(salePath(id)) ? () => open(id) : undefined}
        />
      ))}
    </Section>
  );
}
