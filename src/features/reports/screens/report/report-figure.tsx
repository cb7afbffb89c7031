import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { StatusBadge } from '#core/ui/feedback/status-badge.tsx';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import { columnTitle, type Figure, type ShownColumn } from '../../data/report/sections.ts';
import { writeFigure } from '../../data/report/write-figure.ts';

export function ReportFigure({ figure, column }: { figure: Figure; column: ShownColumn }) {
  const t = useText();
  const format = useFormats();
  if (figure.kind === 'mark') {
    return figure.value && <StatusBadge tone="refused" label={t(columnTitle(column))} size="s" />;
  }
  const isAmount = figure.kind === 'money' && figure.value !== null;
  const shown = isAmount ? (
    <MoneyText amount={figure.value} tone={column.owed ? 'debt' : 'neutral'} />
  ) : (
    writeFigure(figure, t, format)
  );
  return column.main ? <strong>{shown}</strong> : shown;
}
