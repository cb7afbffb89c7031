import { useMemo } from 'react';
import { inOwnDirection, joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { labelled } from '#core/l10n/messages.ts';
import type { Translate } from '#core/l10n/text.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { StatusBadge } from '#core/ui/feedback/status-badge.tsx';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import type { Column } from '#core/ui/list/column.ts';
import { DataList } from '#core/ui/list/data-list.tsx';
import { ListCard } from '#core/ui/list/list-card.tsx';
import type { SortValue } from '#core/ui/list/sort-rows.ts';
import {
  columnTitle,
  type Figure,
  type FigureKind,
  isAmount,
  type ReportSection,
  type ShownColumn,
  type ShownRow,
} from '../../data/report/sections.ts';
import { writeFigure } from '../../data/report/write-figure.ts';

interface ReportTableProps {
  section: ReportSection;
  testId: string;
}

export function ReportTable({ section: { columns, rows }, testId }: ReportTableProps) {
  const t = useText();
  const listColumns = useMemo(
    () => columns.map((column, place) => listColumn(column, place, t)),
    [columns, t],
  );
  return (
    <DataList
      rows={rows}
      rowId={({ id }) => id}
      columns={listColumns}
      card={(row) => <ReportCard columns={columns} row={row} testId={`${testId}-card-${row.id}`} />}
      embedded
    />
  );
}

/** What a column needs for its figures, in pixels. */
const widths: Partial<Record<FigureKind, number>> = {
  phone: 136,
  money: 112,
  date: 104,
  text: 128,
  list: 200,
};

function listColumn(column: ShownColumn, place: number, t: Translate): Column<ShownRow> {
  const figureIn = ({ figures }: ShownRow) => figures[place]!;
  return {
    key: column.name,
    title: columnTitle(column),
    value: (row) => <ReportFigure figure={figureIn(row)} column={column} />,
    sort: (row) => sortValueOf(figureIn(row)),
    align: isAmount(column.kind) ? 'end' : 'start',
    share: place === 0 ? 2 : 1,
    minWidth: Math.max(widths[column.kind] ?? 72, 16 + 6 * t(columnTitle(column)).length),
  };
}

function sortValueOf({ value }: Figure): SortValue {
  if (typeof value === 'boolean') return Number(value);
  if (typeof value !== 'object' || value === null) return value;
  // The columns that hold lists and names in three languages.
  return 'fr' in value ? value.fr : undefined;
}

function ReportFigure({ figure, column }: { figure: Figure; column: ShownColumn }) {
  const t = useText();
  const format = useFormats();
  if (figure.kind === 'mark') {
    return figure.value && <StatusBadge tone="refused" label={t(columnTitle(column))} size="s" />;
  }
  if (figure.kind === 'money' && figure.value !== null) {
    const amount = <MoneyText amount={figure.value} tone={column.owed ? 'debt' : 'neutral'} />;
    return column.main ? <strong>{amount}</strong> : amount;
  }
  return writeFigure(figure, t, format);
}

/** A row on a phone: its main figure at the end, the others that are known below its name. */
function ReportCard({
  columns,
  row,
  testId,
}: {
  columns: readonly ShownColumn[];
  row: ShownRow;
  testId: string;
}) {
  const t = useText();
  const format = useFormats();
  const [first, ...others] = columns.map((column, place) => ({ column, figure: row.figures[place]! }));
  const main = others.find(({ column }) => column.main);
  const facts = others.map(({ column, figure }) => {
    if (column.main || figure.value === null) return undefined;
    const label = t(columnTitle(column));
    if (figure.kind === 'mark') return figure.value && label;
    const value = writeFigure(figure, t, format);
    return figure.kind === 'phone' ? value : t(labelled, { label, value: inOwnDirection(value) });
  });
  return (
    <ListCard
      title={first && writeFigure(first.figure, t, format)}
      details={joinFacts(facts)}
      end={main && <ReportFigure {...main} />}
      testId={testId}
    />
  );
}
