import { printTables } from '#core/db/print-tables.ts';
import { tables } from '#core/db/schema.ts';
import type { Table } from '#core/db/table.ts';
import { downloadCache } from '#core/db/tables/download-cache.ts';
import { itemSecrets } from '#core/db/tables/item-secrets.ts';
import { pendingItemSecrets } from '#core/db/tables/pending-item-secrets.ts';

/** Not in any backup. Customers' unlock codes may only be sent to the server. */
const leftOut: readonly Table[] = [itemSecrets, pendingItemSecrets, downloadCache, ...printTables];

/** What a backup contains. The sync's memory is part of it, so that the next device sends whatever this one had not. */
export const backupTables: readonly Table[] = tables.filter((table) => !leftOut.includes(table));

export const rowFile = ({ name }: Table) => `data/${name}.jsonl`;
