/*
 * Renders one figure of a report in the form its kind calls for: a badge for a mark, MoneyText for
 * an amount, and the text from writeFigure for the rest.
 */
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { StatusBadge } from '#core/ui/feedback/status-badge.tsx';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import { UserText } from '#core/ui/list/user-text.tsx';
import { columnTitle, type Figure, type ShownColumn } from '../../data/report/sections.ts';
import { writeFigure } from '../../data/report/write-figure.ts';

interface ReportFigureProps {
  figure: Figure;
  column: ShownColumn;
  /** Gives a long text two lines at most, which leaves the amounts beside it their room. */
  shortened?: boolean;
}

export function ReportFigure({ figure, column, shortened }: ReportFigureProps) {
  const t = useText();
  const format = useFormats();
  // A mark that is not set shows no badge. One that is set takes the column title as its label, as
  // the value itself has no words.
  if (figure.kind === 'mark') {
    return figure.value && <StatusBadge tone="refused" label={t(columnTitle(column))} size="s" />;
  }
  // An amount of null goes to writeFigure like any text, since MoneyText needs a number. Zero is
  // still an amount.
  const isAmount = figure.kind === 'money' && figure.value !== null;
  const written = writeFigure(figure, t, format);
  const words = shortened && written ? <UserText lines={2}>{written}</UserText> : written;
  const shown = isAmount ? (
    <MoneyText amount={figure.value} tone={column.owed ? 'debt' : 'neutral'} />
  ) : (
    words
  );
  // Emphasis is added last, so it applies to amounts and texts alike, but not to marks, which
  // returned earlier.
  return column.main ? <strong>{shown}</strong> : shown;
}
