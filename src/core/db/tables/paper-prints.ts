import { integer, string } from '../column.ts';
import { localTable } from '../table.ts';

/** How often this device has printed a document, by the id or number of what it is about. */
export const paperPrints = localTable('paper_prints', {
  since: 17,
  order: 46,
  key: ['subjectId'],
  columns: { subjectId: string(), prints: integer() },
});
