import { appDatabaseProvider } from '#core/db/app-database.ts';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { family, liveBy } from '#core/providers/index.ts';
import { visibleTo } from '../active-cases.ts';
import { caseViewerProvider } from '../case-lists.ts';
import { readCases } from '../case-summary.ts';

/** A customer's repairs that the member may see, the last first. */
export const customerCasesProvider = family((customerId: string) =>
  liveBy('customerCases', caseViewerProvider, [], (ref, viewer) =>
    ref.watch(appDatabaseProvider).watch((read) =>
      readCases(
        read,
        sql`SELECT c.id FROM ${cases} c WHERE c.customer_id = ${customerId} AND ${visibleTo(viewer)}
              ORDER BY c.received_at DESC, c.id DESC`,
      ),
    ),
  ),
);
