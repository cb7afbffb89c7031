/*
 * Offers two ways back to an account. The e-mail call only mails a link, and the page behind it
 * sets the password. The reset call takes the ticket of a verified SMS code, sets the password for
 * all accounts with that phone, and signs the person in through admit.
 */
import { Hono } from 'hono';
import { optional, required } from '#core/data/json-fields.ts';
import { sql } from '#core/db/sql.ts';
import { HOUR } from '#core/time/durations.ts';
import type { OpenCall, ServerContext } from '../../context.ts';
import { Attempts } from '../../http/attempts.ts';
import { jsonBody } from '../../http/json-body.ts';
import { Refusal } from '../../http/refusal.ts';
import { phoneIn } from '../fields.ts';
import { hashNewPassword, replaceSecrets } from '../own-account/secrets.ts';
import { deviceIn } from '../sessions/devices.ts';
import { endSessions } from '../sessions/sessions.ts';
import { staffWhere } from '../staff.ts';
import { admit } from './admit.ts';
import { mailPasswordLink } from './mailed-links.ts';
import { readProofToken, spendProofToken } from './proof-tokens.ts';

/** Resets a forgotten password by a code sent by SMS, or by a link to a confirmed e-mail address. */
export function passwordResetCalls(context: ServerContext): Hono<OpenCall> {
  const { database, now } = context;
  const perMinute = new Attempts(now, 1, 60_000);
  const perHour = new Attempts(now, 5, HOUR);

  return new Hono<OpenCall>()
    .get('/auth/password/channels', (c) => c.json({ channels: ['sms', 'email'] }))
    .post('/auth/password/email', async (c) => {
      const body = await jsonBody(c);
      const email = optional(body, 'email', 'text');
      // The limits count by what the caller typed, so an address and a phone of the same person
      // count separately.
      const account = email ?? phoneIn(body);
      // The last link is still on its way.
      if (perMinute.refusal(account)) return c.body(null, 204);
      // Counted whether or not there is such an account: the answer must not tell.
      const tooMany = perHour.refusal(account, 'rate_limited');
      if (tooMany) {
        // The check above has just marked this minute. Left in place, the mark would make the next
        // try look as if a link were on its way.
        perMinute.forget(account);
        throw tooMany;
      }
      const named = email === undefined ? sql`user.phone = ${account}` : sql`user.email = ${email}`;
      // An unconfirmed address may belong to somebody else. When nobody is found, no mail goes out
      // and the answer stays the same.
      const people = await staffWhere(database, sql`${named} AND user.email_verified_at IS NOT NULL`);
      await mailPasswordLink(context, people, new URL(c.req.url).origin);
      return c.body(null, 204);
    })
    .post('/auth/password/reset', async (c) => {
      const body = await jsonBody(c);
      const ticket = required(body, 'otp_ticket', 'text');
      const device = deviceIn(body);
      // Done before the transaction, so a password that is refused leaves the ticket unspent.
      const passwordHash = await hashNewPassword(context, required(body, 'password', 'text'));
      const answer = await database.transaction(async (tx) => {
        const [phone] = (await readProofToken(tx, context, 'password_reset', ticket)) ?? [];
        if (!phone) throw new Refusal(422, 'otp_ticket_invalid');
        // If admit refuses later, for example an inactive user, the ticket and the old passwords
        // come back with the rollback.
        await spendProofToken(tx, 'password_reset', ticket);
        for (const staff of await staffWhere(tx, sql`user.phone = ${phone}`)) {
          await replaceSecrets(tx, context, staff, { passwordHash, passwordChangeRequired: false });
          await endSessions(tx, sql`user_id = ${staff.user.id}`);
        }
        // Read again, because the rows from the loop hold the old credentials. A ticket that admit
        // issues from those would be outdated at once.
        return admit(tx, context, await staffWhere(tx, sql`user.phone = ${phone}`), device);
      });
      return c.json(answer);
    });
}
