/*
 * Shows what was collected on each day and, where it is known, the margin on repairs.
 * FigureSection delivers the days, and their number and content decide the form: a note, plain
 * rows, or a chart with the same rows in an expander. Chart and rows both read the days in the
 * order in which they come.
 */
import { joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { labelled } from '#core/l10n/messages.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { ColumnChart } from '#core/ui/charts/column-chart.tsx';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import { Expander } from '#core/ui/layout/expander.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { type DayOfRevenue, revenueProvider } from '../../data/dashboard/revenue.ts';
import { FigureSection } from './figure-section.tsx';
import * as texts from './texts.ts';

/** The revenue of each day, and the profit on repairs. */
export function RevenueSection() {
  const t = useText();
  return (
    <FigureSection title={t(texts.revenue)} figure={revenueProvider} testId="dashboard-revenue">
      {(days) => {
        // A margin of 0 and an unknown one both count as nothing, but a negative margin does not,
        // so a day with a loss and no payment is still shown. An empty list also passes this test
        // and ends here.
        if (days.every(({ collected, margin }) => collected === 0 && !margin)) {
          return <Note size="m">{t(texts.nothingCollected)}</Note>;
        }
        // A chart needs more than one day.
        if (days.length === 1) return <Days days={days} />;
        return (
          <Stack>
            <Chart days={days} />
            <Expander title={t(texts.showData)}>
              <Days days={days} />
            </Expander>
          </Stack>
        );
      }}
    </FigureSection>
  );
}

function Days({ days }: { days: readonly DayOfRevenue[] }) {
  const t = useText();
  const format = useFormats();
  return (
    <div>
      {days.map(({ day, collected, margin }) => (
        <SectionRow
          key={day}
          label={format.day(day)}
          detail={margin !== undefined && `${t(texts.margin)} ${format.money(margin)}`}
          end={<MoneyText amount={collected} />}
        />
      ))}
    </div>
  );
}

/** How many columns have their date below them. The others show it on hover. */
const NAMES = 5;

function Chart({ days }: { days: readonly DayOfRevenue[] }) {
  const t = useText();
  const format = useFormats();
  // One day with a known margin is enough to give the chart its second series. Each day must then
  // supply two values to match, so a day without a margin gets 0 in its column, while its words
  // leave the margin out.
  const withMargin = days.some(({ margin }) => margin !== undefined);
  // Rounded up so that at most NAMES labels appear: 30 days give a step of 6 and labels at 0, 6,
  // 12, 18 and 24, and 7 days give a step of 2 and four labels. A label is cut from the day by
  // position, month from 5 to 7 and day from 8 on, so 03-09 at its end reads 09/03.
  const step = Math.ceil(days.length / NAMES);
  return (
    <ColumnChart
      label={t(texts.byDay)}
      series={[t(texts.collected), ...(withMargin ? [t(texts.margin)] : [])]}
      places={days.map(({ day, collected, margin }, index) => ({
        key: day,
        label: index % step === 0 ? `${day.slice(8)}/${day.slice(5, 7)}` : '',
        values: withMargin ? [collected, margin ?? 0] : [collected],
        words: joinFacts([
          t(labelled, { label: format.day(day), value: format.money(collected) }),
          margin !== undefined && `${t(texts.margin)} ${format.money(margin)}`,
        ]),
      }))}
      write={(centimes) => format.quantity(Math.round(centimes / 100))}
    />
  );
}
