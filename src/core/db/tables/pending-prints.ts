import { boolean, integer, nullable, string, uuid } from '../column.ts';
import { localTable } from '../table.ts';

/** Printed documents of repairs that the server has not been told about yet. */
export const pendingPrints = localTable('pending_prints', {
  since: 17,
  order: 47,
  key: ['id'],
  columns: {
    /** Lets the server recognise a repeated report. */
    id: uuid(),
    tenantId: uuid(),
    caseId: uuid(),
    /** The name under which the repair counts this document. */
    printKey: string(),
    /** `2026-03-31T09:05:00.000Z` */
    printedAt: string(),
    channel: string(),
    size: nullable(string()),
    locale: nullable(string()),
    printer: nullable(string()),
    /** Whether the device's unlock code was on it. */
    secretPrinted: boolean({ default: false }),
    /** How often it was reported without success. */
    attempts: integer({ default: 0 }),
  },
});
