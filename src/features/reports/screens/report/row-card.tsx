/*
 * Lays out one report row as a card. Columns and figures are paired by position, then split into
 * the pairs that form the name and the rest. From the rest, at most one money figure is drawn
 * large, and the others are joined into a line of facts, mostly with their column titles.
 */
import { inOwnDirection, joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { labelled } from '#core/l10n/messages.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { FactLine } from '#core/ui/figures/fact-line.tsx';
import { UserText } from '#core/ui/list/user-text.tsx';
import { columnTitle, type ShownColumn, type ShownRow } from '../../data/report/sections.ts';
import { writeFigure } from '../../data/report/write-figure.ts';
import { ReportFigure } from './report-figure.tsx';
import styles from './row-card.module.css';

interface RowCardProps {
  columns: readonly ShownColumn[];
  row: ShownRow;
  testId: string;
}

/** A row on a phone: its name, its main amount, and the other figures below. */
export function RowCard({ columns, row, testId }: RowCardProps) {
  const t = useText();
  const format = useFormats();
  // The place in the list is the only link between the two, so `row.figures` needs the order of
  // `columns` and an entry for each.
  const shown = columns.map((column, place) => ({ column, figure: row.figures[place]! }));
  // The first column is in the name even if its value is null. Another `inName` column joins only
  // when it has a value.
  const names = shown.filter(
    ({ column, figure }) => column === columns[0] || (column.inName && figure.value !== null),
  );
  // This compares by identity, which works because `names` holds the same objects as `shown`.
  const others = shown.filter((one) => !names.includes(one));
  // Only an amount of money is clear without its title.
  const main = others.find(({ column, figure }) => column.main && figure.kind === 'money');
  const facts = others.map((fact) => {
    const { column, figure } = fact;
    if (fact === main || figure.value === null) return undefined;
    const label = t(columnTitle(column));
    // A mark that is set shows its label alone, without a value.
    if (figure.kind === 'mark') return figure.value && label;
    const value = writeFigure(figure, t, format);
    return figure.kind === 'phone' ? value : t(labelled, { label, value: inOwnDirection(value) });
  });
  return (
    <div className={styles.card} data-testid={testId}>
      <span className={styles.name}>
        <UserText>{names.map(({ figure }) => writeFigure(figure, t, format)).join(' ')}</UserText>
      </span>
      {main && <ReportFigure {...main} />}
      <span className={styles.facts}>
        <FactLine>{joinFacts(facts)}</FactLine>
      </span>
    </div>
  );
}
