import { tables } from '#core/db/schema.ts';
import type { Table } from '#core/db/table.ts';
import { downloadCache } from '#core/db/tables/download-cache.ts';
import { itemSecrets } from '#core/db/tables/item-secrets.ts';
import { paperPrints } from '#core/db/tables/paper-prints.ts';
import { pendingItemSecrets } from '#core/db/tables/pending-item-secrets.ts';
import { pendingPrints } from '#core/db/tables/pending-prints.ts';

/** What this device has printed. */
export const printTables: readonly Table[] = [paperPrints, pendingPrints];

/** Not in any backup. Customers' unlock codes may only be sent to the server. */
const leftOut: readonly Table[] = [itemSecrets, pendingItemSecrets, downloadCache, ...printTables];

/** What a backup contains. The sync's memory is part of it, so that the next device sends whatever this one had not. */
export const backupTables: readonly Table[] = tables.filter((table) => !leftOut.includes(table));

export const rowFile = ({ name }: Table) => `data/${name}.jsonl`;
