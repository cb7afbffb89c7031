import { readObject } from '#core/data/json.ts';
import type { Transaction } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { users } from '#core/db/tables/users.ts';
import { update } from '#core/db/write.ts';
import { languageCodeOf } from '#core/l10n/text.ts';
import type { ServerContext } from '../../context.ts';
import { Refusal } from '../../http/refusal.ts';
import { inShopOn } from '../../in-shop.ts';
import { credentials } from '../../store/server-tables.ts';
import { freshPin } from '../own-account/pins.ts';
import { admitDevice, type DeviceDescription } from '../sessions/devices.ts';
import { openSession } from '../sessions/sessions.ts';
import { mayWork, type StaffMember } from '../staff.ts';
import { issuePersonalToken } from './personal-tokens.ts';
import { totpCode, totpStep } from './totp.ts';

/**
 * Signs somebody in who has proved who they are. It may first ask which of their shops to open, and for a second factor
 * if the member has turned that on.
 */
export async function admit(
  tx: Transaction,
  context: ServerContext,
  people: readonly StaffMember[],
  device: DeviceDescription,
  { secondFactorGiven = false } = {},
) {
  const now = context.now();
  const [staff, ...others] = people.filter((person) => mayWork(person, now));
  if (!staff) throw new Refusal(403, 'user_inactive');
  if (others.length > 0) {
    const shops = [staff, ...others];
    return {
      requires_tenant_selection: true,
      selection_ticket: await issuePersonalToken(tx, context, 'shops', shops),
      tenants: shops.map(({ user, role, shop }) => ({
        tenant_id: shop.id,
        tenant_name: shop.name,
        role: readObject(role.label)[languageCodeOf(user.locale)] ?? role.name,
      })),
    };
  }
  const { user, shop } = staff;
  if (staff.credentials.twoFactorSecret !== null && !secondFactorGiven) {
    const ticket = await issuePersonalToken(tx, context, 'second_factor', [staff]);
    // Only members of the sample shop use a second factor here, and they have no real authenticator app. So the log
    // shows the code.
    const code = totpCode(staff.credentials.twoFactorSecret, totpStep(now));
    context.log(`Authenticator of ${user.name}: ${code}`);
    return { two_factor_required: true, challenge_token: ticket };
  }
  // A full sign-in makes the PIN usable again after too many wrong attempts.
  await tx.run(update(credentials, freshPin, sql`user_id = ${user.id}`));
  const admitted = await inShopOn(tx, context, shop.id, async (writer) => {
    await writer.update(users, user.id, { lastLoginAt: now, lastActivityAt: now });
    return admitDevice(writer, device, user);
  });
  return openSession(tx, context, staff, admitted);
}
