/*
 * Turns a pushed operation into one entry of the shop's journal. It reads the fields, refuses
 * incomplete ones, checks the names given and only then inserts.
 */
import { textOf } from '#core/data/json-values.ts';
import { isValidId } from '#core/data/new-id.ts';
import { insert } from '#core/db/write.ts';
import type { Member } from '../accounts/member.ts';
import { Refusal } from '../http/refusal.ts';
import { auditEvents } from '../store/server-tables.ts';
import type { ShopWriter } from '../store/shop-writer.ts';
import type { PushOperation } from './operation.ts';
import { refuseBorrowedNames } from './rights/refuse-forbidden.ts';
import { madeAtOf } from './server-time.ts';

/** Records in the shop's journal that somebody looked at protected data without a connection. */
export async function noteAuditEvent(
  shop: ShopWriter,
  member: Member,
  operation: PushOperation,
): Promise<void> {
  const { entity_id: id, user_id: userId, device_id: deviceId, changes } = operation;
  const [action, subjectType, subjectId] = [changes.action, changes.subject_type, changes.subject_id].map(
    textOf,
  );
  // An empty text is refused like a missing one.
  if (!isValidId(id) || !action || !subjectType || !subjectId) throw new Refusal(422, 'validation_failed');
  // The user and device are stored as the operation names them, so this check has to come before
  // the insert. The tenant is taken from the shop instead.
  await refuseBorrowedNames(shop.tx, member, operation);
  const event = { action, subjectType, subjectId, occurredAt: madeAtOf(operation, shop) };
  await shop.tx.run(insert(auditEvents, { id, tenantId: shop.tenantId, userId, deviceId, ...event }));
}
