/*
 * Decides whether a repair may be shown: the member's rights are checked first, and only if they
 * suffice is the database asked whether the repair is within reach.
 */
import type { Reader } from '#core/db/database.ts';
import type { Row } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { type Member, may } from '../accounts/member.ts';
import { outOfReach } from '../sync/visible-rows.ts';

/** Whether a member's devices would show them the repair. */
export async function maySeeRepair(
  read: Reader,
  member: Member,
  { id, technicianId }: Pick<Row<typeof cases>, 'id' | 'technicianId'>,
): Promise<boolean> {
  // The narrower right counts only for the technician named on the repair.
  const isTheirs = may(member, 'cases.view_assigned') && technicianId === member.userId;
  if (!isTheirs && !may(member, 'cases.view_all')) return false;
  return !(await outOfReach(read, member, cases, [id])).has(id);
}
