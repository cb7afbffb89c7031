/*
 * Shows two blocks for one part: tiles with totals and averages, and a month-by-month breakdown
 * that can be switched between a chart and a table. Both are fed by one statistics object from
 * partStatisticsProvider, and until that has data a placeholder for loading and failure stands in
 * their place. The chart, the table and the cards work from the same array of months, and they
 * share one sentence per month and one way of writing a month. The only state held here is the
 * choice between chart and table.
 */
import { mdiChartBar, mdiTable } from '@mdi/js';
import { useState } from 'react';
import { sumOf } from '#core/data/group-by.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useWatch } from '#core/providers/react.tsx';
import { isArrivingProvider } from '#core/sync/arriving.ts';
import { ColumnChart } from '#core/ui/charts/column-chart.tsx';
import { NoDataView } from '#core/ui/feedback/no-data-view.tsx';
import { OnceComplete } from '#core/ui/feedback/unless-arriving.tsx';
import { SegmentedChoice } from '#core/ui/fields/segmented-choice.tsx';
import { Formatted } from '#core/ui/figures/formatted.tsx';
import { MetricTile } from '#core/ui/figures/metric-tile.tsx';
import { MetricTiles } from '#core/ui/figures/metric-tiles.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import type { Column } from '#core/ui/list/column.ts';
import { DataList } from '#core/ui/list/data-list.tsx';
import { ListCard } from '#core/ui/list/list-card.tsx';
import type { PartMonth, PartStatistics } from '../../data/history/part-statistics.ts';
import { partStatisticsProvider } from '../../data/history/read-part-statistics.ts';
import { partFields } from '../../texts.ts';
import { tabs, statistics as texts } from './texts.ts';

/** The use and the sales of a part in the last twelve months. */
export function StatisticsTab({ partId }: { partId: string }) {
  const t = useText();
  // Without data the provider itself goes to NoDataView, so the placeholder has to name the same
  // provider and partId as this watch.
  const statistics = useWatch(partStatisticsProvider(partId)).data;
  if (!statistics) {
    return (
      <NoDataView
        of={partStatisticsProvider(partId)}
        skeleton={{ variant: 'list', count: 3, testId: 'part-stats-loading' }}
        failed={{
          detail: t(texts.failed),
          compact: true,
          retryTestId: 'part-stats-load-retry',
          testId: 'part-stats-load-error',
        }}
      />
    );
  }
  // OnceComplete wraps both blocks, so the tiles and the months are held back or shown together.
  return (
    <OnceComplete>
      <Figures statistics={statistics} />
      <Months months={statistics.months} />
    </OnceComplete>
  );
}

function Figures({ statistics }: { statistics: PartStatistics }) {
  const t = useText();
  const format = useFormats();
  // An average or margin that is undefined drops its tile. That differs from a figure whose costs
  // may still be on the way: its tile stays, with a null amount or a dash, because a number worked
  // out from part of the costs would mislead. The sell price and the counts do not depend on costs
  // and are shown at once.
  const { months, averageBuyPrice, averageSellPrice, marginBp, stockOuts } = statistics;
  // What some purchases cost may still be missing.
  const lacksCosts = useWatch(isArrivingProvider) !== false;
  // Adds up one field over all months and formats the sum: months with 2, 0 and 3 used give a
  // total of 5. The argument is the field name, so one helper serves both tiles.
  const total = (of: 'used' | 'sold') => format.quantity(sumOf(months, (month) => month[of]));
  return (
    <MetricTiles label={t(tabs.statistics)} most={3} testId="part-stats-figures">
      <MetricTile label={t(texts.used)} value={total('used')} testId="part-stats-used" />
      <MetricTile label={t(texts.sold)} value={total('sold')} testId="part-stats-sold" />
      {averageBuyPrice !== undefined && (
        <MetricTile
          label={t(texts.averageBuyPrice)}
          amount={lacksCosts ? null : averageBuyPrice}
          testId="part-stats-avg-buy"
        />
      )}
      {averageSellPrice !== undefined && (
        <MetricTile
          label={t(texts.averageSellPrice)}
          amount={averageSellPrice}
          testId="part-stats-avg-sell"
        />
      )}
      {marginBp !== undefined && (
        <MetricTile
          label={t(partFields.margin)}
          value={lacksCosts ? '—' : format.percent(marginBp, { decimals: 1 })}
          testId="part-stats-margin"
        />
      )}
      <MetricTile
        label={t(texts.stockOuts)}
        value={format.quantity(stockOuts)}
        testId="part-stats-stock-outs"
      />
    </MetricTiles>
  );
}

function Months({ months }: { months: readonly PartMonth[] }) {
  const t = useText();
  // Lives in this component, so the choice falls back to the chart when the tab is mounted again.
  const [view, setView] = useState<'chart' | 'table'>('chart');
  // A month with only uses or only sales is enough to show the breakdown. An empty array also
  // counts as empty, since every() is true when there is nothing to test.
  const isEmpty = months.every(({ used, sold }) => used === 0 && sold === 0);
  return (
    <Section
      title={t(texts.lastYear)}
      end={
        <SegmentedChoice
          label={t(texts.lastYear)}
          value={view}
          onChange={setView}
          options={[
            { value: 'chart', label: t(texts.chart), icon: mdiChartBar },
            { value: 'table', label: t(texts.table), icon: mdiTable },
          ]}
          testId="part-stats-view"
        />
      }
      empty={isEmpty && t(texts.nothing)}
      testId="part-stats-months"
    >
      {view === 'chart' ? <MonthChart months={months} /> : <MonthTable months={months} />}
    </Section>
  );
}

/**
 * The values of a month are matched to the series by position, so used comes first in both lists.
 * The label under a column is cut from the key: '2025-03' becomes '03', while the full month stays
 * in the key and in the words.
 */
function MonthChart({ months }: { months: readonly PartMonth[] }) {
  const t = useText();
  const format = useFormats();
  const say = useMonthInWords();
  return (
    <ColumnChart
      label={t(texts.lastYear)}
      series={[t(texts.used), t(texts.sold)]}
      places={months.map((month) => ({
        key: month.month,
        label: month.month.slice(5),
        values: [month.used, month.sold],
        words: say(month),
        testId: `part-stats-bar.${month.month}`,
      }))}
      write={format.quantity}
      testId="part-stats-chart"
    />
  );
}

/**
 * Titles are kept as untranslated texts, which lets this list be a constant outside the
 * components, where no hook can run.
 */
const columns: readonly Column<PartMonth>[] = [
  { key: 'month', title: texts.month, value: ({ month }) => monthLabel(month), share: 2 },
  {
    key: 'used',
    title: texts.used,
    value: ({ used }) => <Formatted as="quantity" value={used} />,
    align: 'end',
  },
  {
    key: 'sold',
    title: texts.sold,
    value: ({ sold }) => <Formatted as="quantity" value={sold} />,
    align: 'end',
  },
];

/**
 * Lists the months in the opposite order to the chart. toReversed makes a new array; reverse()
 * would turn round the array that the chart also reads from the watched statistics.
 */
function MonthTable({ months }: { months: readonly PartMonth[] }) {
  return (
    <DataList
      rows={months.toReversed()}
      rowId={({ month }) => month}
      columns={columns}
      card={(month) => <MonthCard month={month} />}
      embedded
      testId="part-stats-table"
    />
  );
}

function MonthCard({ month }: { month: PartMonth }) {
  const say = useMonthInWords();
  return (
    <ListCard title={monthLabel(month.month)} details={say(month)} testId={`part-stats-row.${month.month}`} />
  );
}

/**
 * The hooks run once here and the returned function is a plain one, so MonthChart may call it
 * inside map, where a hook would break React's rules.
 */
function useMonthInWords() {
  const t = useText();
  const format = useFormats();
  return ({ month, used, sold }: PartMonth) =>
    t(texts.ofMonth, {
      month: monthLabel(month),
      used: format.quantity(used),
      sold: format.quantity(sold),
    });
}

/** `03/2025` for `2025-03`. */
function monthLabel(month: string): string {
  // Both pieces remain strings, so the month keeps its leading zero: '2025-03' splits into '2025'
  // and '03' and is written '03/2025'.
  const [year, number] = month.split('-');
  return isolate(`${number}/${year}`);
}
