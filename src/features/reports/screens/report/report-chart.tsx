import { joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { labelled } from '#core/l10n/messages.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { ColumnChart } from '#core/ui/charts/column-chart.tsx';
import { columnTitle, type Figure, type ReportSection } from '../../data/report/sections.ts';
import { writeFigure } from '../../data/report/write-figure.ts';

/** How many columns have a name below them. The others show it on hover. */
const NAMES = 6;

/** A chart of figures over time. The first figure of a row is its date. */
export function ReportChart({ section: { columns, rows } }: { section: ReportSection }) {
  const t = useText();
  const format = useFormats();
  const names = columns.slice(1).map((column) => t(columnTitle(column)));
  const step = Math.ceil(rows.length / NAMES);
  return (
    <ColumnChart
      label={names.join(', ')}
      series={names}
      places={rows.map(({ id, figures: [when, ...figures] }, index) => ({
        key: id,
        label: index % step === 0 ? shortDay(when!) : '',
        values: figures.map(({ value }) => Number(value)),
        words: t(labelled, {
          label: writeFigure(when!, t, format),
          value: joinFacts(figures.map((figure) => writeFigure(figure, t, format))),
        }),
      }))}
      write={(centimes) => format.quantity(Math.round(centimes / 100))}
    />
  );
}

function shortDay({ kind, value }: Figure): string {
  const [year, month, day] = String(value).split('-');
  return kind === 'month' ? `${month}/${year}` : `${day}/${month}`;
}
