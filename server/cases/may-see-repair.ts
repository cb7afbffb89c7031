import type { Reader } from '#core/db/database.ts';
import { readRow } from '#core/db/read-rows.ts';
import type { Row } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import { type Member, may } from '../accounts/member.ts';
import { asMember, type StaffMember } from '../accounts/staff.ts';
import { Refusal } from '../http/refusal.ts';
import { outOfReach } from '../sync/visible-rows.ts';

/** Whether a member may see a repair, by the same rules as on their devices. */
export async function maySeeRepair(
  read: Reader,
  member: Member,
  { id, technicianId }: Pick<Row<typeof cases>, 'id' | 'technicianId'>,
): Promise<boolean> {
  const isTheirs = may(member, 'cases.view_assigned') && technicianId === member.userId;
  if (!isTheirs && !may(member, 'cases.view_all')) return false;
  return !(await outOfReach(read, member, cases, [id])).has(id);
}

/** The repair that a member asks about, or the error "not found" if they may not see it. */
export async function repairSeenBy(read: Reader, member: Member, id: string): Promise<Row<typeof cases>> {
  const repair = await readRow(read, cases, member.tenantId, id);
  if (!repair || !(await maySeeRepair(read, member, repair))) throw new Refusal(404, 'not_found');
  return repair;
}

/** Those of these members who may see a repair. */
export async function thoseWhoSee(
  read: Reader,
  repair: Pick<Row<typeof cases>, 'id' | 'technicianId'>,
  staff: readonly StaffMember[],
): Promise<StaffMember[]> {
  const seeing = await Promise.all(staff.map((one) => maySeeRepair(read, asMember(one, ''), repair)));
  return staff.filter((_, index) => seeing[index]);
}
