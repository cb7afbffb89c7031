import { duplicateStrategies, importEncodings, importStatuses, importTypes } from '#core/codes/imports.ts';
import { boolean, code, integer, json, nullable, string, timestamp, uuid } from '#core/db/column.ts';
import { localTable } from '#core/db/table.ts';

/** Imports and their progress. The contents of the files are stored beside the shop's photos. */
export const imports = localTable('server_imports', {
  order: 119,
  key: ['id'],
  columns: {
    id: uuid(),
    tenantId: uuid(),
    userId: uuid(),
    deviceId: uuid(),
    /** The branch that gets the imported repairs and stock. Chosen with the columns. */
    branchId: nullable(uuid()),
    type: code(importTypes),
    status: code(importStatuses),
    encoding: nullable(code(importEncodings)),
    fileName: string(),
    fileHash: string(),
    /** When the same file was imported before, if it was. */
    sameFileAt: nullable(timestamp()),
    /** `[{ name, samples }]` */
    headers: json(),
    /** The names of the sheets that are not part of the import. */
    unreadSheets: json({ default: '[]' }),
    /** The chosen field for each column, by the column's name. */
    mapping: json(),
    strategy: code(duplicateStrategies),
    updateQuantities: boolean({ default: false }),
    totals: json({ default: '{}' }),
    /** The first rows, with the result of the check. */
    preview: json({ default: '[]' }),
    createdAt: timestamp(),
    finishedAt: nullable(timestamp()),
    /** Set while the import is being undone, and after that. */
    undoneAt: nullable(timestamp()),
  },
});

/** The refused rows of a file, by row number. */
export const importRefusals = localTable('server_import_refusals', {
  order: 120,
  key: ['importId', 'line'],
  columns: { importId: uuid(), line: integer(), errors: json() },
});

/** Everything an import wrote, kept for as long as it can be undone. */
export const importChanges = localTable('server_import_changes', {
  order: 121,
  key: ['importId', 'recordId', 'rowId'],
  columns: {
    importId: uuid(),
    /** The record that the row belongs to, for example the repair of a device. A record is undone as a whole. */
    recordId: uuid(),
    rowId: uuid(),
    tableName: string(),
    /** The replaced values. Null if the import created the row. */
    before: nullable(json()),
    /** Shows whether somebody has changed the row since. */
    rowHash: string(),
    /** The row's version after the import. */
    version: integer(),
    /** The row was removed by undoing the import. It is restored if a device had already used it. */
    isUndone: boolean({ default: false }),
  },
});

/** The quantities that files gave for parts, by the movement that corrected the stock of their branch to them. */
export const importedQuantities = localTable('server_imported_quantities', {
  order: 122,
  key: ['movementId'],
  columns: { movementId: uuid(), qty: integer() },
});
