import { newId } from '#core/data/new-id.ts';
import type { Writer } from '#core/db/database.ts';
import type { Row } from '#core/db/table.ts';
import { insert } from '#core/db/write.ts';
import type { Member } from '../accounts/member.ts';
import { auditEvents } from './server-tables.ts';

/** Records in the shop's journal that a member looks at protected data now. */
export async function noteLook(
  write: Writer,
  { tenantId, userId, deviceId }: Member,
  at: number,
  looked: Pick<Row<typeof auditEvents>, 'action' | 'subjectType' | 'subjectId'>,
): Promise<void> {
  await write.run(
    insert(auditEvents, { id: newId(at), tenantId, userId, deviceId, ...looked, occurredAt: at }),
  );
}
