import type { ReactNode } from 'react';
import type { Text } from '#core/l10n/text.ts';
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
  /** For a column of buttons: its title is only read out. */
  readonly hideTitle?: boolean;
  /** What the cell shows; "—" stands for a value that is missing. */
  readonly value: (row: Row) => ReactNode;
  /** In pixels. Without it the column takes its share of what is left. */
  readonly width?: number;
  readonly share?: number;
  /** How narrow a column without a fixed width gets before the table scrolls sideways. */
  readonly minWidth?: number;
  /** `end` for figures: their last digits then stand under each other. */
  readonly align?: 'start' | 'end';
  /** For the last one: it stays in sight while the others scroll sideways. */
  readonly pinned?: boolean;
  /** Makes the header a button that sorts by this. */
  readonly sort?: (row: Row) => SortValue;
  /** Left out where the table has no room for it; the last of these columns goes first. */
  readonly desktopOnly?: boolean;
}

const defaultMinWidth = 96;
/** The most that the rows keep free at both ends together, and that a scrollbar takes beside them. */
const edges = 32;
const scrollbar = 16;

/** As many of the columns as the table has room for. */
export function columnsFor<Row>(
  width: number,
  columns: readonly Column<Row>[],
  selectable: boolean,
): readonly Column<Row>[] {
  const last = columns.findLast((column) => column.desktopOnly);
  if (!last || width - scrollbar >= gridOf(columns, selectable).minWidth + edges) return columns;
  return columnsFor(
    width,
    columns.filter((column) => column !== last),
    selectable,
  );
}

/** The grid that the header and all rows share, so that cells stand under their headers. */
export function gridOf(columns: readonly Column<never>[], selectable: boolean) {
  const checkbox = selectable ? 48 : 0;
  const tracks = columns.map(({ width, share = 1, minWidth = defaultMinWidth }) =>
    width === undefined ? `minmax(${minWidth}px, ${share}fr)` : `${width}px`,
  );
  const widths = columns.map(({ width, minWidth = defaultMinWidth }) => width ?? minWidth);
  return {
    template: [selectable && `${checkbox}px`, ...tracks].filter(Boolean).join(' '),
    minWidth: widths.reduce((sum, width) => sum + width, checkbox),
  };
}
