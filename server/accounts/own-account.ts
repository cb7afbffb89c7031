/*
 * Answers `GET /me` with the member's profile and the identity of their shop, both taken from the
 * one entry that `staffWhere` finds for the user id in the session.
 */
import { Hono } from 'hono';
import { readJson } from '#core/data/json.ts';
import { sql } from '#core/db/sql.ts';
import type { MemberCall, ServerContext } from '../context.ts';
import { Refusal } from '../http/refusal.ts';
import { type StaffMember, staffWhere } from './staff.ts';

/** What members see and change of themselves. */
export function ownAccountCalls(context: ServerContext): Hono<MemberCall> {
  const { database } = context;

  return new Hono<MemberCall>().get('/me', async (c) => {
    const [staff] = await staffWhere(database, sql`user.id = ${c.get('member').userId}`);
    if (!staff) throw new Refusal(404, 'not_found');
    return c.json({ user: profileOf(staff), tenant: identityOf(staff) });
  });
}

/**
 * An `emailVerifiedAt` of null passes through `&&` unchanged, so an unconfirmed address is sent as
 * null and a confirmed one as an ISO time.
 */
function profileOf({ user }: StaffMember) {
  return {
    id: user.id,
    name: user.name,
    phone: user.phone,
    email: user.email,
    locale: user.locale,
    email_verified_at: user.emailVerifiedAt && new Date(user.emailVerifiedAt).toISOString(),
  };
}

/** How the shop names itself on its documents. */
function identityOf({ shop }: StaffMember) {
  const { id, name, address, legal } = shop;
  return { id, name, address, legal: readJson(legal) ?? [], logo_id: null, logo_url: null };
}
