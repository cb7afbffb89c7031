import type { Table } from './table.ts';
import { paperPrints } from './tables/paper-prints.ts';
import { pendingPrints } from './tables/pending-prints.ts';

/** What this device has printed. Nobody else knows it, so it outlives other copies of the shop. */
export const printTables: readonly Table[] = [paperPrints, pendingPrints];
