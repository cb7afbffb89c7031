/*
 * Shows how many repairs were received and delivered in the chosen period, and the money
 * collected, in one section. The received count carries the section: the rows for delivered
 * repairs and money are mounted only once it has data. From then on these two watch their own
 * providers, so a failure of one replaces its own rows and leaves the others. The repair rows open
 * a list of what they count, and the money rows open the payments if the member may see them.
 */
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { type PaymentMethod, paymentMethods } from '#core/codes/payments.ts';
import { nameOfCode } from '#core/data/codes.ts';
import { sumOf } from '#core/data/group-by.ts';
import { useText } from '#core/l10n/language.ts';
import { today } from '#core/l10n/messages.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { Count } from '#core/ui/figures/count.tsx';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import { showPayments } from '#features/payments/index.ts';
import { collectedProvider } from '../../data/dashboard/collected.ts';
import { dashboardPeriodProvider, dashboardRangeProvider } from '../../data/dashboard/dashboard-period.ts';
import { repairSetProvider } from '../../data/dashboard/repair-sets.ts';
import { FigureFailed, FigureSection } from './figure-section.tsx';
import { showRepairs } from './repairs-dialog.tsx';
import * as texts from './texts.ts';

/**
 * The order matters: PeriodSection takes the two entries apart by position. The value in `of`
 * selects the repairs to count and also ends the test id of the row.
 */
const figures = [
  { set: { of: 'received' }, label: texts.received, labelToday: texts.receivedToday },
  { set: { of: 'delivered' }, label: texts.delivered, labelToday: texts.deliveredToday },
] as const;

/**
 * Only the count is used here, so no rows are asked for. The dialog asks for the same set with a
 * limit of its own.
 */
const countOf = ({ set }: (typeof figures)[number]) => repairSetProvider({ set, limit: 0 });

/**
 * The reads behind this section in one array, for use outside it. A new entry in figures joins it
 * by itself, but a row with another provider must be added by hand.
 */
export const periodProviders = [...figures.map(countOf), collectedProvider];

/** Received and delivered repairs, and the money received, in the chosen period. */
export function PeriodSection() {
  const t = useText();
  const isToday = useWatch(dashboardRangeProvider) === 'today';
  const [received, delivered] = figures;
  return (
    <FigureSection
      title={t(isToday ? today : texts.overPeriod)}
      figure={countOf(received)}
      testId="dashboard-period"
    >
      {({ count }) => (
        <>
          <RepairFigure figure={received} count={count} />
          <Delivered figure={delivered} />
          <Collected />
        </>
      )}
    </FigureSection>
  );
}

/**
 * Watches its count apart from the section, so that an error here takes the place of this row
 * only. While the count loads it is undefined, and the row shows an ellipsis instead of a number.
 */
function Delivered({ figure }: { figure: (typeof figures)[number] }) {
  const delivered = countOf(figure);
  const { status, data } = useWatch(delivered);
  if (status === 'error') return <FigureFailed figure={delivered} />;
  return <RepairFigure figure={figure} count={data?.count} />;
}

function RepairFigure({ figure, count }: { figure: (typeof figures)[number]; count: number | undefined }) {
  const t = useText();
  const format = useFormats();
  const container = useContainer();
  const isToday = useWatch(dashboardRangeProvider) === 'today';
  // The translated label serves twice, for the row and as the title of the dialog that it opens,
  // so the two agree on whether the period is today.
  const label = t(isToday ? figure.labelToday : figure.label);
  return (
    <SectionRow
      label={label}
      end={count === undefined ? '…' : <Count>{format.quantity(count)}</Count>}
      onPress={() => showRepairs(container, figure.set, label)}
      testId={`dashboard-${figure.set.of}`}
    />
  );
}

/** The money received by payment method. Hidden from members who may not see it. */
function Collected() {
  const t = useText();
  const container = useContainer();
  const isToday = useWatch(dashboardRangeProvider) === 'today';
  const period = useWatch(dashboardPeriodProvider);
  const permissions = useWatch(currentPermissionsProvider);
  const { status, data: byMethod } = useWatch(collectedProvider);
  if (status === 'error') return <FigureFailed figure={collectedProvider} />;
  // No data means either that the figure is still loading or that the member may not see it. Both
  // show nothing. An empty list passes this test and gives a total of 0 without the note on
  // methods.
  if (!byMethod) return null;
  // The list of payments shows the whole shop, so members who only see their own repairs get no link to it.
  const hasList = permissions.has('payments.view') && permissions.has('cases.view_all');
  // Returns a press handler, or undefined so that the row has no link. The total calls it without
  // methods, which hands over an empty set. A method that paymentMethods does not know gets no
  // handler either, though its amount still counts in the total.
  const listOf = (...methods: PaymentMethod[]) =>
    hasList ? () => showPayments(container, period, { methods: new Set(methods) }) : undefined;
  return (
    <>
      <SectionRow
        label={t(isToday ? texts.collectedToday : texts.collected)}
        end={<MoneyText amount={sumOf(byMethod, ({ amount }) => amount)} />}
        onPress={listOf()}
        testId="dashboard-collected"
      />
      {byMethod.length > 0 && <Note>{t(texts.byMethod)}</Note>}
      {byMethod.map(({ method, amount }) => (
        <SectionRow
          key={method}
          label={nameOfCode(t, paymentMethods, method)}
          end={<MoneyText amount={amount} />}
          onPress={paymentMethods.has(method) ? listOf(method) : undefined}
          testId={`dashboard-collected-${method}`}
        />
      ))}
    </>
  );
}
