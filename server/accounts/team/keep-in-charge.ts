import type { Transaction } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { invalid } from '../../http/refusal.ts';
import { type Member, may } from '../member.ts';
import { asMember, staffWhere } from '../staff.ts';
import { lastOwner, ownAccess } from '../texts.ts';

/** The rights that are needed to give rights to members. */
const inCharge = ['users.manage', 'roles.manage'] as const;

/**
 * Refuses a change that nobody could undo: the shop must keep an owner, and whoever makes the change must keep their
 * own right to manage the team. `field` is where the form shows the error.
 */
export async function keepInCharge(tx: Transaction, member: Member, field: string): Promise<void> {
  const staff = await staffWhere(tx, sql`shop.id = ${member.tenantId} AND user.status = 'active'`);
  if (!staff.some(({ user }) => user.isOwner)) throw invalid({ [field]: lastOwner });
  const self = staff.find(({ user }) => user.id === member.userId);
  const isLost = inCharge.some(
    (right) => may(member, right) && !(self && may(asMember(self, member.deviceId), right)),
  );
  if (isLost) throw invalid({ [field]: ownAccess });
}
