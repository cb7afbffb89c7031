import type { ReactNode } from 'react';
import type { Text } from '#core/l10n/text.ts';
import { rem } from '../layout/text-size.ts';
import type { CellWidths } from './cell-widths.ts';
import type { SortValue } from './sort-rows.ts';

/**
 * A column of a `DataList`. Columns are data: declare them once, outside of the screen.
 *
 *     const columns: Column<Customer>[] = [
 *       { key: 'name', title: texts.name, value: (customer) => customer.name, sort: (customer) => customer.name },
 *       { key: 'balance', title: texts.balance, value: balanceOf, align: 'end', width: 130 },
 *     ];
 */
export interface Column<Row> {
  readonly key: string;
  readonly title: Text;
  /** For a column of buttons: only screen readers get the title. */
  readonly hideTitle?: boolean;
  /** The content of the cell. A missing value is shown as "—". */
  readonly value: (row: Row) => ReactNode;
  /**
   * In pixels, which grow with the text. Without it, the column gets a share of the remaining width. Either is only where a
   * column starts from: it grows until its amounts, dates and references fit. In a narrow table it starts from less.
   */
  readonly width?: number;
  readonly share?: number;
  /** The least width of a column without a fixed one, if there is room for all columns. */
  readonly minWidth?: number;
  /** `end` aligns figures by their last digit. */
  readonly align?: 'start' | 'end';
  /** For the last column: it stays visible while the others scroll sideways. */
  readonly pinned?: boolean;
  /** Turns the header into a button that sorts by this value. */
  readonly sort?: (row: Row) => SortValue;
  /** Hides the column if the table is too narrow. The last column with this mark is hidden first. */
  readonly desktopOnly?: boolean;
}

const defaultMinWidth = 96;
/** What is left of a name in a table without room. */
const narrowest = 80;
/** The space at both ends of the rows, and the width of a scrollbar. */
const edges = 32;
const scrollbar = 16;

/**
 * The columns that a table of this width shows, wide enough for what their cells hold. In a narrow one, those marked
 * `desktopOnly` go, and then all get no more than that. If even so the table has to scroll, nothing is gained by it.
 */
export function columnsFor<Row>(
  width: number,
  columns: readonly Column<Row>[],
  needed: CellWidths,
  selectable: boolean,
): readonly Column<Row>[] {
  const fits = (shown: readonly Column<Row>[]) =>
    width - scrollbar >= gridOf(shown, selectable).minWidth + edges;
  const usual = columns.map((column) => widened(column, needed));
  if (fits(usual)) return usual;
  const last = columns.findLast((column) => column.desktopOnly);
  if (last) {
    const others = columns.filter((column) => column !== last);
    return columnsFor(width, others, needed, selectable);
  }
  const narrow = columns.map((column) => widened(narrowed(column), needed));
  return fits(narrow) ? narrow : usual;
}

function widened<Row>(column: Column<Row>, needed: CellWidths): Column<Row> {
  const least = Math.max(leastWidth(column), needed[column.key] ?? 0);
  return column.width === undefined ? { ...column, minWidth: least } : { ...column, width: least };
}

function narrowed<Row>(column: Column<Row>): Column<Row> {
  const least = Math.min(leastWidth(column), narrowest);
  return column.width === undefined ? { ...column, minWidth: least } : { ...column, width: least };
}

/** The CSS grid that the header and all rows share, so that their cells align. */
export function gridOf(columns: readonly Column<never>[], selectable: boolean) {
  const checkbox = selectable ? 48 : 0;
  const tracks = columns.map(({ width, share = 1, minWidth = defaultMinWidth }) =>
    width === undefined ? `minmax(${rem(minWidth)}, ${share}fr)` : rem(width),
  );
  return {
    template: [selectable && rem(checkbox), ...tracks].filter(Boolean).join(' '),
    minWidth: columns.reduce((sum, column) => sum + leastWidth(column), checkbox),
  };
}

const leastWidth = ({ width, minWidth = defaultMinWidth }: Column<never>) => width ?? minWidth;
