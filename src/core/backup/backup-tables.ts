import { tables } from '#core/db/schema.ts';
import type { Table } from '#core/db/table.ts';
import { downloadCache } from '#core/db/tables/download-cache.ts';
import { itemSecrets } from '#core/db/tables/item-secrets.ts';
import { pendingItemSecrets } from '#core/db/tables/pending-item-secrets.ts';

/** The unlock codes of customers leave the device for the server alone. */
const leftOut: readonly Table[] = [itemSecrets, pendingItemSecrets, downloadCache];

/** What a backup holds, what the sync remembers included: so that what was not sent yet is sent from the next device. */
export const backupTables: readonly Table[] = tables.filter((table) => !leftOut.includes(table));

export const rowFile = ({ name }: Table) => `data/${name}.jsonl`;
