import { syncSessionProvider } from '#core/auth/session.ts';
import {
  type ContactChannel,
  type ContactOutcome,
  contactChannels,
  contactOutcomes,
} from '#core/codes/contacts.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import { sql } from '#core/db/sql.ts';
import { caseContacts } from '#core/db/tables/case-contacts.ts';
import { family, liveBy } from '#core/providers/index.ts';

/** One time that somebody tried to reach the customer. */
export interface CaseContactEntry {
  readonly id: string;
  readonly channel: ContactChannel;
  readonly outcome: ContactOutcome;
  readonly occurredAt: number;
  readonly note: string | null;
  /** The server does not know of it yet. */
  readonly isUnsynced: boolean;
}

/** The last first. */
export const caseContactsProvider = family((caseId: string) =>
  liveBy('caseContacts', syncSessionProvider, [], (ref, { tenantId }) =>
    ref.watch(appDatabaseProvider).watch(async (read): Promise<CaseContactEntry[]> => {
      const rows = await read.all(
        sql`SELECT * FROM ${caseContacts} WHERE case_id = ${caseId} AND ${liveRowsOf(tenantId)} ORDER BY occurred_at DESC`,
        caseContacts,
      );
      return rows.map(({ id, channel, outcome, occurredAt, note, syncVersion }) => ({
        ...{ id, occurredAt, note },
        channel: contactChannels.read(channel),
        outcome: contactOutcomes.read(outcome),
        isUnsynced: syncVersion === 0,
      }));
    }),
  ),
);
