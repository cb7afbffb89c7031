import { useDeferredValue, useMemo, useState } from 'react';
import { useText } from '#core/l10n/language.ts';
import type { Translate } from '#core/l10n/text.ts';
import type { Column } from '#core/ui/list/column.ts';
import { DataList } from '#core/ui/list/data-list.tsx';
import { Rest } from '#core/ui/list/rest.tsx';
import { type Sort, type SortValue, sortRows } from '#core/ui/list/sort-rows.ts';
import { useFirst } from '#core/ui/list/use-portion.ts';
import {
  columnTitle,
  type Figure,
  type FigureKind,
  isAmount,
  type ReportSection,
  type ShownColumn,
  type ShownRow,
} from '../../data/report/sections.ts';
import { ReportFigure } from './report-figure.tsx';
import { RowCard } from './row-card.tsx';

interface ReportTableProps {
  section: ReportSection;
  testId: string;
}

/** How many rows are shown at first, unless the report says so. */
const PAGE = 100;
/** More than fit on a screen. The report opens with them, and the others are drawn right after. */
const FIRST = 15;

/** A table that can be sorted by any column. On phones, each row is a card. */
export function ReportTable({ section: { columns, rows, first = PAGE }, testId }: ReportTableProps) {
  const t = useText();
  const [sort, setSort] = useState<Sort>();
  const listColumns = useMemo(
    () => columns.map((column, place) => listColumn(column, place, place === columns.length - 1, t)),
    [columns, t],
  );
  const sorted = useMemo(() => sortRows(rows, listColumns, sort), [rows, listColumns, sort]);
  const shown = useFirst(first, sorted);
  const drawn = useDeferredValue(shown.data.length, FIRST);
  return (
    <>
      <DataList
        rows={sorted.slice(0, drawn)}
        rowId={({ id }) => id}
        columns={listColumns}
        sort={sort}
        onSort={setSort}
        card={(row) => <RowCard columns={columns} row={row} testId={`${testId}-card-${row.id}`} />}
        embedded
      />
      <Rest of={shown} testId={`${testId}-more`} />
    </>
  );
}

/** The width that a column needs for its figures, in pixels. */
const widths: Partial<Record<FigureKind, number>> = {
  phone: 124,
  money: 96,
  date: 96,
  day: 96,
  text: 128,
  technician: 112,
  category: 112,
  list: 200,
};

/** Wide enough for a title in two lines without broken words. */
function leastWidth(column: ShownColumn, t: Translate): number {
  const words = t(columnTitle(column)).split(' ');
  const linesBrokenAt = (place: number) => [words.slice(0, place).join(' '), words.slice(place).join(' ')];
  const longest = Math.min(
    ...words.map((_, place) => Math.max(...linesBrokenAt(place).map(({ length }) => length))),
  );
  return Math.max(widths[column.kind] ?? 64, 18 + 7 * longest);
}

const texts: ReadonlySet<FigureKind> = new Set(['text', 'technician', 'category', 'list']);

function listColumn(column: ShownColumn, place: number, isLast: boolean, t: Translate): Column<ShownRow> {
  const figureIn = ({ figures }: ShownRow) => figures[place]!;
  const isText = texts.has(column.kind);
  return {
    key: column.name,
    title: columnTitle(column),
    value: (row) => <ReportFigure figure={figureIn(row)} column={column} shortened={isText} />,
    sort: (row) => sortValueOf(figureIn(row)),
    align: isAmount(column.kind) ? 'end' : 'start',
    share: isText ? 2 : 1,
    minWidth: leastWidth(column, t),
    // On tablets, the main column stays visible while the table scrolls sideways.
    pinned: column.main === true && isLast,
  };
}

function sortValueOf({ value }: Figure): SortValue {
  if (typeof value === 'boolean') return Number(value);
  if (typeof value !== 'object' || value === null) return value;
  // Names in three languages are sorted by the French one. Lists cannot be sorted.
  return 'fr' in value ? value.fr : undefined;
}
