import type { Transaction } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { invalid } from '../../http/refusal.ts';
import { type Member, may } from '../member.ts';
import { asMember, staffWhere } from '../staff.ts';
import { lastOwner, ownAccess } from '../texts.ts';

/** What it takes to give rights back. */
const inCharge = ['users.manage', 'roles.manage'] as const;

/**
 * Takes back what was just changed where nobody could mend it: the shop keeps an owner, and whoever made the change keeps
 * what they need to undo it. `field` is what the form shows it at.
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
