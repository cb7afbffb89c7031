/*
 * Draws the header row of the table, with an optional box for selecting all rows and one cell for
 * each column. It holds no state: the sort and the selection come in as props, and presses go back
 * through onSort and onToggleAll. The parent then passes new props, from which the arrow and the
 * box follow.
 */
import { mdiArrowDown, mdiArrowUp } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { Checkbox } from '../fields/checkbox.tsx';
import { Icon } from '../icon.tsx';
import { VisuallyHidden } from '../visually-hidden.tsx';
import type { Column } from './column.ts';
import type { howMany } from './selection.ts';
import type { Sort } from './sort-rows.ts';
import styles from './table-view.module.css';

const selectAll = text('Tout sélectionner', 'Select all', 'تحديد الكل');

interface TableHeaderProps<Row> {
  columns: readonly Column<Row>[];
  sort: Sort | undefined;
  /**
   * Receives the column's key alone. The direction is left to the caller, for instance through
   * nextSort.
   */
  onSort: (key: string) => void;
  /** Undefined if rows cannot be selected. */
  selected: ReturnType<typeof howMany> | undefined;
  onToggleAll: () => void;
}

/**
 * The box depends on selected being defined, not on rows being selected: none is a non-empty
 * string, so the box is drawn, unchecked. The value some becomes mixed.
 */
export function TableHeader<Row>({ columns, sort, onSort, selected, onToggleAll }: TableHeaderProps<Row>) {
  const t = useText();
  return (
    <thead className={styles.head}>
      <tr aria-rowindex={1} className={styles.header}>
        {selected && (
          <th scope="col" className={styles.check}>
            {/* biome-ignore lint/a11y/noLabelWithoutControl: the whole cell takes the press for its box */}
            <label>
              <Checkbox
                label={t(selectAll)}
                hideLabel
                checked={selected === 'some' ? 'mixed' : selected === 'all'}
                onChange={onToggleAll}
                testId="tvx-data-list.select-all"
              />
            </label>
          </th>
        )}
        {columns.map((column) => {
          // Without a sort the left side is undefined, which equals no key, so no column is
          // marked.
          const sorted = sort?.key === column.key;
          // Computed for every column but used just for the sorted one. The others get no
          // aria-sort.
          const direction = sort?.ascending ? 'ascending' : 'descending';
          const className = column.align === 'end' ? `${styles.title} ${styles.end}` : styles.title;
          // A hidden title is still rendered for screen readers, so the column keeps its name.
          const title = column.hideTitle ? (
            <VisuallyHidden>{t(column.title)}</VisuallyHidden>
          ) : (
            <span className={styles.words} data-whole>
              {t(column.title)}
            </span>
          );
          const testId = `tvx-data-list.header.${column.key}`;
          return (
            <th
              key={column.key}
              scope="col"
              aria-sort={sorted ? direction : undefined}
              className={column.pinned ? styles.pinned : undefined}
            >
              {column.sort ? (
                <button
                  type="button"
                  className={className}
                  onClick={() => onSort(column.key)}
                  data-testid={testId}
                >
                  {title}
                  {sorted && <Icon path={sort.ascending ? mdiArrowUp : mdiArrowDown} size={16} />}
                </button>
              ) : (
                <div className={className} data-testid={testId}>
                  {title}
                </div>
              )}
            </th>
          );
        })}
      </tr>
    </thead>
  );
}
