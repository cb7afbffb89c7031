import { Hono } from 'hono';
import { optional, required } from '#core/data/json-fields.ts';
import { sql } from '#core/db/sql.ts';
import type { OpenCall, ServerContext } from '../../context.ts';
import { jsonBody } from '../../http/json-body.ts';
import { Refusal } from '../../http/refusal.ts';
import { phoneIn } from '../fields.ts';
import { hashNewPassword, replaceSecrets } from '../own-account/secrets.ts';
import { deviceIn } from '../sessions/devices.ts';
import { endSessions } from '../sessions/sessions.ts';
import { staffWhere } from '../staff.ts';
import { admit } from './admit.ts';
import { mailPasswordLink } from './mailed-links.ts';
import { readTicket, tearTicket } from './tickets.ts';

/** For those who forgot their password: a code by SMS, or a link to an e-mail address that was checked before. */
export function passwordResetCalls(context: ServerContext): Hono<OpenCall> {
  const { database } = context;

  return new Hono<OpenCall>()
    .get('/auth/password/channels', (c) => c.json({ channels: ['sms', 'email'] }))
    .post('/auth/password/email', async (c) => {
      const body = await jsonBody(c);
      const email = optional(body, 'email', 'text');
      const named = email === undefined ? sql`user.phone = ${phoneIn(body)}` : sql`user.email = ${email}`;
      const people = await staffWhere(database, sql`${named} AND user.email_verified_at IS NOT NULL`);
      await mailPasswordLink(context, people, new URL(c.req.url).origin);
      // Whether anybody was found is told to nobody.
      return c.body(null, 204);
    })
    .post('/auth/password/reset', async (c) => {
      const body = await jsonBody(c);
      const ticket = required(body, 'otp_ticket', 'text');
      const device = deviceIn(body);
      const passwordHash = await hashNewPassword(context, required(body, 'password', 'text'));
      const answer = await database.transaction(async (tx) => {
        const [phone] = (await readTicket(tx, context, 'password_reset', ticket)) ?? [];
        if (!phone) throw new Refusal(422, 'otp_ticket_invalid');
        await tearTicket(tx, 'password_reset', ticket);
        for (const staff of await staffWhere(tx, sql`user.phone = ${phone}`)) {
          await replaceSecrets(tx, context, staff, { passwordHash, passwordChangeRequired: false });
          await endSessions(tx, sql`user_id = ${staff.user.id}`);
        }
        return admit(tx, context, await staffWhere(tx, sql`user.phone = ${phone}`), device);
      });
      return c.json(answer);
    });
}
