/*
 * Serves the calls under /me: members read and edit their profile, and replace their password, PIN
 * or phone number. A change of email, password, PIN or phone first goes through provenAccount,
 * which returns the member's record in the current shop, followed by those of other shops that
 * share the phone number and password. Password and phone changes run over that whole list in one
 * transaction, while a PIN change touches the current shop alone. A new password or PIN is hashed
 * before its transaction opens, and replaceSecrets stores it and raises the credentials version
 * that the reply carries.
 */
import { type Context, Hono } from 'hono';
import { invalidEmail, isEmail } from '#core/data/is-email.ts';
import { type JsonObject, readJson } from '#core/data/json.ts';
import { optional, required } from '#core/data/json-fields.ts';
import { isoText } from '#core/data/json-values.ts';
import { sql } from '#core/db/sql.ts';
import type { PartialRow } from '#core/db/table.ts';
import { users } from '#core/db/tables/users.ts';
import { languageCodeOf } from '#core/l10n/text.ts';
import type { MemberCall, ServerContext } from '../../context.ts';
import { addressOf } from '../../files/file-addresses.ts';
import { logoOf } from '../../files/shop-logo.ts';
import { jsonBody } from '../../http/json-body.ts';
import { invalid, Refusal } from '../../http/refusal.ts';
import { inShop, inShopOn } from '../../in-shop.ts';
import { nameIn } from '../fields.ts';
import { endSessions } from '../sessions/sessions.ts';
import { mailVerificationLink } from '../sign-in/mailed-links.ts';
import { readProofToken, spendProofToken } from '../sign-in/proof-tokens.ts';
import { type StaffMember, staffWhere } from '../staff.ts';
import { provenAccount } from './proof.ts';
import { hashNewPassword, hashNewPin, replaceSecrets } from './secrets.ts';

/** What members can see and change of their own account. */
export function ownAccountCalls(context: ServerContext): Hono<MemberCall> {
  const { database } = context;

  return new Hono<MemberCall>()
    .get('/me', async (c) => {
      const staff = await ownRecord(c.get('member').userId);
      return c.json({ user: profileOf(staff), tenant: await identityOf(c, staff) });
    })
    .patch('/me', async (c) => {
      const { tenantId, userId } = c.get('member');
      const body = await jsonBody(c);
      // Fields are checked before the proof, so a malformed email is refused without costing a
      // password or PIN attempt.
      const changes = changesIn(body, context.now());
      // The key decides, not its value: clearing the email needs proof too, while a new name or
      // locale does not.
      if ('email' in changes) await provenAccount(context, c.get('member'), body);
      // Counted after the proof, so a wrong password uses up no message, and before the write.
      // Clearing the address sends no mail and counts nothing.
      if (changes.email) context.messageAttempts.spend(userId, 'rate_limited');
      await inShop(context, tenantId, (shop) => shop.update(users, userId, changes));
      // Read again after the write, so that the mail and the reply use the stored record.
      const staff = await ownRecord(userId);
      if (changes.email) await mailVerificationLink(context, staff, new URL(c.req.url).origin);
      return c.json(profileOf(staff));
    })
    .put('/me/password', async (c) => {
      const member = c.get('member');
      const body = await jsonBody(c);
      const proof = provenAccount(context, member, body);
      // The new password may already be set: the app sends the request again when the first answer was lost.
      const sentAgain = () => provenAccount(context, member, { current_password: body.password });
      // Both outcomes are handled here, so a failed proof does not surface yet. Only then is the
      // new password tried as the current one.
      const isDone = await proof.then(
        () => false,
        () => succeeds(sentAgain()),
      );
      // Nothing is written on a repeat: the reply carries the version that already stands, so it
      // does not rise twice.
      if (isDone) {
        const { user } = await ownRecord(member.userId);
        return c.json({ credentials_version: user.credentialsVersion });
      }
      // If the proof had failed, this throws its original refusal.
      const account = await proof;
      const passwordHash = await hashNewPassword(context, required(body, 'password', 'text'));
      // The current shop comes first in the account, so its version is the one returned. With
      // versions 4 and 9 in two shops, the list becomes [5, 10] and the reply says 5.
      const [version] = await database.transaction(async (tx) => {
        const versions: number[] = [];
        for (const staff of account) {
          versions.push(
            await replaceSecrets(tx, context, staff, { passwordHash, passwordChangeRequired: false }),
          );
          // The condition leaves out the calling device, which stays signed in.
          await endSessions(tx, sql`user_id = ${staff.user.id} AND device_id <> ${member.deviceId}`);
        }
        return versions;
      });
      return c.json({ credentials_version: version });
    })
    .put('/me/pin', async (c) => {
      const body = await jsonBody(c);
      // Only the first record is taken: a PIN belongs to one shop, even if the password is shared.
      const [staff] = await provenAccount(context, c.get('member'), body);
      const pinHash = await hashNewPin(context, required(body, 'pin', 'text'));
      const version = await database.transaction((tx) => replaceSecrets(tx, context, staff, { pinHash }));
      return c.json({ credentials_version: version });
    })
    .post('/me/phone', async (c) => {
      const body = await jsonBody(c);
      const ticket = required(body, 'otp_ticket', 'text');
      const account = await provenAccount(context, c.get('member'), body);
      await database.transaction(async (tx) => {
        // The new number comes from the ticket, not from the body.
        const [phone] = (await readProofToken(tx, context, 'phone_change', ticket)) ?? [];
        if (!phone) throw new Refusal(422, 'otp_ticket_invalid');
        for (const { user, shop } of account) {
          // The number may already be their own, if the first answer got lost.
          const isOthers = sql`user.phone = ${phone} AND shop.id = ${shop.id} AND user.id <> ${user.id}`;
          const others = await staffWhere(tx, isOthers);
          if (others.length > 0) throw new Refusal(422, 'phone_in_use');
          await inShopOn(tx, context, shop.id, (writer) => writer.update(users, user.id, { phone }));
        }
        // Spent last, so a number refused in one of the shops leaves the ticket usable.
        await spendProofToken(tx, 'phone_change', ticket);
      });
      return c.body(null, 204);
    });

  /** The shop's name, address and registration, as they appear on its documents. */
  async function identityOf(c: Context, { shop: { id, name, address, legal } }: StaffMember) {
    const logo = await logoOf(database, id);
    return {
      id,
      name,
      address,
      legal: readJson(legal) ?? [],
      logo_id: logo ?? null,
      logo_url: logo ? addressOf(c, context, logo) : null,
    };
  }

  async function ownRecord(userId: string): Promise<StaffMember> {
    const [staff] = await staffWhere(database, sql`user.id = ${userId}`);
    if (!staff) throw new Refusal(404, 'not_found');
    return staff;
  }
}

function succeeds(attempt: Promise<unknown>): Promise<boolean> {
  return attempt.then(
    () => true,
    () => false,
  );
}

/**
 * Builds a partial row in which a missing field stays untouched, because spreading false or
 * undefined adds nothing. An email of spaces is trimmed to an empty text and becomes null, which
 * clears the address. Any email sent, even the same one, resets its verification. A tour_completed
 * of false changes nothing.
 */
function changesIn(body: JsonObject, now: number): PartialRow<typeof users> {
  const locale = optional(body, 'locale', 'text');
  const email = optional(body, 'email', 'text')?.trim() || null;
  if (email && !isEmail(email)) throw invalid({ email: invalidEmail });
  return {
    ...('name' in body && { name: nameIn(body, 'name') }),
    ...(locale !== undefined && { locale: languageCodeOf(locale) }),
    ...('email' in body && { email, emailVerifiedAt: null }),
    ...(optional(body, 'tour_completed', 'flag') && { tourCompletedAt: now }),
  };
}

function profileOf({ user }: StaffMember) {
  return {
    id: user.id,
    name: user.name,
    phone: user.phone,
    email: user.email,
    locale: user.locale,
    email_verified_at: isoText(user.emailVerifiedAt),
    tour_completed_at: isoText(user.tourCompletedAt),
  };
}
