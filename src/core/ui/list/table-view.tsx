/*
 * Puts the table together: the column grid, the header, and the rows that useRowList says to draw.
 * That hook owns the scrolling element, the focus and the event handlers, and gives back indexes,
 * which are looked up in rows and ids. Both arrays must therefore have the same order. Sorting,
 * selecting and opening are passed up to the parent.
 */
import { useMemo } from 'react';
import { rem } from '../layout/text-size.ts';
import { type CellWidths, useCutCells } from './cell-widths.ts';
import { type Column, gridOf } from './column.ts';
import listStyles from './data-list.module.css';
import type { ListViewProps } from './data-list.tsx';
import { howMany } from './selection.ts';
import { SidewaysScrollbar } from './sideways-scrollbar.tsx';
import type { Sort } from './sort-rows.ts';
import { TableHeader } from './table-header.tsx';
import { TableRow } from './table-row.tsx';
import styles from './table-view.module.css';
import { useHeight } from './use-height.ts';
import { useRowList } from './use-row-list.ts';

interface TableViewProps<Row> extends ListViewProps<Row> {
  columns: readonly Column<Row>[];
  rowHeight: number;
  /** Called with the widths of columns that are too narrow. */
  onCut: (widths: CellWidths) => void;
  sort: Sort | undefined;
  onSort: (key: string) => void;
  onToggleAll: () => void;
  activeId: string | undefined;
}

export function TableView<Row>(props: TableViewProps<Row>) {
  const {
    rows,
    ids,
    count,
    columns,
    rowHeight,
    selection,
    onToggle,
    onMenu,
    sort,
    activeId,
    above,
    embedded,
  } = props;
  // A table can be selected from exactly when it has onToggle. The header's state is judged
  // against count, so with 50 of 200 rows loaded and all 50 selected, it shows some rather than
  // all.
  const selectable = onToggle !== undefined;
  const grid = useMemo(() => gridOf(columns, selectable), [columns, selectable]);
  // The height of the content above the rows, or 0 without any. The row window needs it as start,
  // because that content scrolls along and pushes the rows down.
  const [head, start] = useHeight();
  // The order is a string such as "name true", so an equal sort in a new object does not send the
  // list back to its top. A long press opens the menu just where rows cannot be selected. Without
  // onToggle, the space bar opens the row as Enter does.
  const list = useRowList<Row>({
    ...props,
    start,
    order: sort && `${sort.key} ${sort.ascending}`,
    onPress: props.onOpen,
    onHold: selectable || !onMenu ? undefined : (row) => onMenu(row),
  });

  useCutCells(list.scroller, columns, props.onCut);

  const table = (
    <div
      ref={list.scroller}
      className={embedded ? styles.embedded : styles.scroller}
      data-testid="tvx-data-list.table"
      {...list.handlers}
    >
      {above && (
        <div ref={head} className={listStyles.above}>
          {above}
        </div>
      )}
      <table
        // biome-ignore lint/a11y/noNoninteractiveElementToInteractiveRole: its rows take the focus and can be selected
        role="grid"
        aria-rowcount={count + 1}
        aria-multiselectable={selectable}
        className={styles.table}
        style={{
          minWidth: `calc(${rem(grid.minWidth)} + 2 * (var(--page-side) - var(--space-2)))`,
          '--columns': grid.template,
          '--row-height': `${rowHeight}px`,
        }}
      >
        <TableHeader
          columns={columns}
          sort={sort}
          onSort={props.onSort}
          selected={selectable ? howMany(ids, selection, count) : undefined}
          onToggleAll={props.onToggleAll}
        />
        <tbody className={styles.body} style={{ height: list.height }}>
          {list.rows.map(({ index, top }) => (
            <TableRow
              key={ids[index]}
              id={ids[index]!}
              row={rows[index]!}
              index={index}
              top={top}
              columns={columns}
              selectable={selectable}
              selected={selection.has(ids[index]!)}
              active={ids[index] === activeId}
              tabStop={index === list.tabStop}
              pressable={props.onOpen !== undefined}
            />
          ))}
        </tbody>
      </table>
    </div>
  );
  // An embedded table scrolls with its page and draws all its rows, so it gets the separate
  // scrollbar. Both share the scroller's ref and the same minimum width, which keeps their
  // positions in step.
  if (!embedded) return table;
  return (
    <>
      {table}
      <SidewaysScrollbar table={list.scroller} width={rem(grid.minWidth)} />
    </>
  );
}
