import type { ImportType } from '#core/codes/imports.ts';
import type { Column } from '#core/ui/list/column.ts';
import { UserText } from '#core/ui/list/user-text.tsx';
import { fieldLabel, type ImportRow } from '../../data/import-job.ts';
import * as texts from '../../texts.ts';
import styles from './row-columns.module.css';
import { RowState } from './row-state.tsx';

/** A column for each field, and one for the result of the check. */
export function rowColumns(type: ImportType, fields: readonly string[]): Column<ImportRow>[] {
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
    })),
    {
      key: 'status',
      title: texts.status,
      value: (row) => <RowState row={row} type={type} />,
      minWidth: 320,
      pinned: true,
      share: 2,
    },
  ];
}
