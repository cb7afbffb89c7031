import type { MessageEvent } from '#core/codes/contacts.ts';
import { notDeleted } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { messages } from '#core/db/tables/messages.ts';

/** Whether the customer knows already, or a message waits that tells them, since the repair last moved on. */
export async function wasTold(read: Reader, caseId: string, event: MessageEvent): Promise<boolean> {
  const found = await read.first(
    sql`SELECT m.id FROM ${messages} m JOIN ${cases} c ON c.id = m.case_id
        WHERE c.id = ${caseId} AND m.event = ${event} AND ${notDeleted('m')}
          AND m.status NOT IN ('cancelled', 'failed')
          AND COALESCE(m.sent_at, m.created_at) >= c.status_changed_at LIMIT 1`,
    pick(messages, 'id'),
  );
  return found !== undefined;
}
