/*
 * Draws one table row from props, without handlers of its own. Events bubble to the list around
 * it, which finds the row by data-row and the check box by data-selects-row. The row's first cell
 * carries an id that the check box and, through NamedWith, buttons inside the row use to say which
 * row they belong to.
 */
import { memo, type ReactNode, useId } from 'react';
import { useText } from '#core/l10n/language.ts';
import { select } from '#core/l10n/messages.ts';
import checkbox from '../fields/checkbox.module.css';
import { orDash } from '../figures/or-dash.tsx';
import { NamedWith } from '../named-with.ts';
import type { Column } from './column.ts';
import styles from './table-view.module.css';
import { UserText } from './user-text.tsx';

interface TableRowProps<Row> {
  row: Row;
  id: string;
  /**
   * Counts from 0 among the rows. The header is row 1 for screen readers, so index 0 is announced
   * as row 2.
   */
  index: number;
  /**
   * Undefined leaves the row in the normal flow; a number, even 0, places it absolutely.
   */
  top: number | undefined;
  /**
   * Must stay the same array between renders, as must row: memo compares props by identity, and a
   * new array would draw every row again.
   */
  columns: readonly Column<Row>[];
  selectable: boolean;
  selected: boolean;
  active: boolean;
  tabStop: boolean;
  pressable: boolean;
}

/** A `memo`, so that scrolling draws each row only once. */
export const TableRow = memo(function TableRow<Row>({
  row,
  id,
  index,
  top,
  columns,
  selectable,
  selected,
  active,
  tabStop,
  pressable,
}: TableRowProps<Row>) {
  const t = useText();
  const name = useId();
  const className = [styles.row, selected && styles.selected, active && styles.active];
  return (
    <NamedWith value={name}>
      <tr
        aria-rowindex={index + 2}
        aria-selected={selectable ? selected : undefined}
        aria-current={active || undefined}
        tabIndex={tabStop ? 0 : -1}
        className={className.filter(Boolean).join(' ')}
        style={top === undefined ? undefined : { position: 'absolute', top }}
        data-row={index}
        data-pressable={pressable || undefined}
        data-testid={`tvx-data-list.row.${id}`}
      >
        {selectable && (
          <td className={styles.check}>
            <label>
              <input
                type="checkbox"
                className={checkbox.box}
                tabIndex={-1}
                checked={selected}
                readOnly
                aria-label={t(select)}
                aria-describedby={name}
                data-selects-row
              />
            </label>
          </td>
        )}
        {columns.map(({ key, value, align, pinned }, place) => {
          // Conditions that do not hold leave false or undefined in the list, which the filter
          // removes before joining.
          const className = [styles.cell, align === 'end' && styles.end, pinned && styles.pinned];
          return (
            <td key={key} id={place === 0 ? name : undefined} className={className.filter(Boolean).join(' ')}>
              {inCell(value(row))}
            </td>
          );
        })}
      </tr>
    </NamedWith>
  );
}) as <Row>(props: TableRowProps<Row>) => ReactNode;

/**
 * Plain strings, even empty ones, go to UserText. Anything else, such as an element, a number or
 * undefined, goes to orDash.
 */
function inCell(value: ReactNode): ReactNode {
  return typeof value === 'string' ? <UserText>{value}</UserText> : orDash(value);
}
