/*
 * Lets a member delete their account, or an owner close the shop. The proof of identity and the
 * check of scope against ownership come before any write. One transaction then makes the change
 * and ends the sessions it concerns.
 */
import { Hono } from 'hono';
import { required } from '#core/data/json-fields.ts';
import { sql } from '#core/db/sql.ts';
import { users } from '#core/db/tables/users.ts';
import { update } from '#core/db/write.ts';
import type { MemberCall, ServerContext } from '../../context.ts';
import { jsonBody } from '../../http/json-body.ts';
import { Refusal } from '../../http/refusal.ts';
import { inShopOn } from '../../in-shop.ts';
import { shops } from '../../store/server-tables.ts';
import { endSessions } from '../sessions/sessions.ts';
import { CLOSING_TIME } from '../staff.ts';
import { nobody, noSecrets } from './forgotten-member.ts';
import { provenAccount } from './proof.ts';
import { replaceSecrets } from './secrets.ts';

/** Members delete their own account, owners their whole shop. */
export function deletionCall(context: ServerContext): Hono<MemberCall> {
  const { database, now } = context;

  return new Hono<MemberCall>().post('/me/deletion', async (c) => {
    const body = await jsonBody(c);
    const scope = required(body, 'scope', 'text');
    const [staff] = await provenAccount(context, c.get('member'), body);
    const { user, shop } = staff;
    if (scope === 'shop' && !user.isOwner) throw new Refusal(403, 'shop_deletion_owner_only');
    if (scope !== 'shop' && user.isOwner) throw new Refusal(422, 'owner_must_delete_shop');
    const at = now();
    await database.transaction(async (tx) => {
      if (scope === 'shop') {
        // Sets only the closing time. The shop's data stays until `forgetClosedShops` finds that
        // `CLOSING_TIME` has passed.
        await tx.run(update(shops, { closedAt: at }, sql`id = ${shop.id}`));
        // Returning here skips the steps below, so the owner keeps their row and password and can
        // still sign in to the closed shop.
        return endSessions(tx, sql`tenant_id = ${shop.id}`);
      }
      const gone = { ...nobody, status: 'deactivated', deactivatedAt: at } as const;
      await inShopOn(tx, context, shop.id, (writer) => writer.update(users, user.id, gone));
      await replaceSecrets(tx, context, staff, noSecrets);
      await endSessions(tx, sql`user_id = ${user.id}`);
    });
    // Uses the same `at` as the stored `closedAt`, so the promised time matches the one from which
    // the purge counts.
    const purgeAfter = scope === 'shop' ? at + CLOSING_TIME : at;
    return c.json({ data: { scope, purge_after: new Date(purgeAfter).toISOString() } });
  });
}
