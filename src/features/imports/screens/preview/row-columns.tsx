import type { ImportType } from '#core/codes/imports.ts';
import type { Column } from '#core/ui/list/column.ts';
import { UserText } from '#core/ui/list/user-text.tsx';
import { fieldLabel, type ImportRow } from '../../data/import-job.ts';
import * as texts from '../../texts.ts';
import styles from './row-columns.module.css';
import { RowState } from './row-state.tsx';

const MOST_SHARES = 3;

/** Names and addresses need more room than prices: without them, nobody knows what a row is about. */
function shareOf(values: readonly string[]): number {
  const longest = Math.max(...values.map(({ length }) => length));
  return Math.min(MOST_SHARES, 1 + Math.floor(longest / 12));
}

/** A column for each field, and one for the result of the check. */
export function rowColumns(
  type: ImportType,
  fields: readonly string[],
  rows: readonly ImportRow[],
): Column<ImportRow>[] {
  return [
    { key: 'row', title: texts.line, value: ({ row }) => String(row), width: 64, align: 'end' },
    ...fields.map((field) => ({
      key: `field-${field}`,
      title: fieldLabel(type, field),
      value: ({ values, errors }: ImportRow) => {
        const value = values[field] ?? '';
        if (!errors[field]) return value;
        return (
          <span className={styles.wrong}>
            <UserText>{value}</UserText>
          </span>
        );
      },
      minWidth: 128,
      share: shareOf(rows.map(({ values }) => values[field] ?? '')),
    })),
    {
      key: 'status',
      title: texts.status,
      value: (row) => <RowState row={row} type={type} />,
      minWidth: 320,
      pinned: true,
      share: MOST_SHARES,
    },
  ];
}
