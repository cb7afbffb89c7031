/*
 * Finishes a sign-in that admit interrupted to ask for a second factor. The challenge token leads
 * back to the member, accepted judges the typed code, and admit then runs again with the factor
 * marked as given. Reading the token, marking the code as used, spending the token and opening the
 * session share one transaction, so a failure undoes them together. The count of attempts lies
 * outside it.
 */
import { Hono } from 'hono';
import { readTexts } from '#core/data/json.ts';
import { optional, required } from '#core/data/json-fields.ts';
import { sql } from '#core/db/sql.ts';
import type { PartialRow } from '#core/db/table.ts';
import { update } from '#core/db/write.ts';
import type { OpenCall, ServerContext } from '../../context.ts';
import { Attempts } from '../../http/attempts.ts';
import { hashOf } from '../../http/hash.ts';
import { jsonBody } from '../../http/json-body.ts';
import { Refusal } from '../../http/refusal.ts';
import { credentials } from '../../store/server-tables.ts';
import { deviceIn } from '../sessions/devices.ts';
import type { StaffMember } from '../staff.ts';
import { admit } from './admit.ts';
import { readPersonalToken } from './personal-tokens.ts';
import { spendProofToken } from './proof-tokens.ts';
import { totpCode, totpStep } from './totp.ts';

/** The last step of a sign-in with a second factor: a code from an authenticator app, or a recovery code. */
export function secondFactorCall(context: ServerContext): Hono<OpenCall> {
  const { database, now } = context;
  // Counted per user, so a new challenge token brings no new attempts.
  const attempts = new Attempts(now, 5, 15 * 60_000);

  return new Hono<OpenCall>().post('/auth/2fa/challenge', async (c) => {
    const body = await jsonBody(c);
    const ticket = required(body, 'challenge_token', 'text');
    const device = deviceIn(body);
    const typed = {
      code: optional(body, 'code', 'text') ?? '',
      recoveryCode: optional(body, 'recovery_code', 'text') ?? '',
    };
    const answer = await database.transaction(async (tx) => {
      const { people, isOutdated } = await readPersonalToken(tx, context, 'second_factor', ticket);
      const [staff] = people;
      // A password or PIN changed since the challenge ends this sign-in too.
      if (!staff || isOutdated) throw new Refusal(422, 'verification_token_invalid');
      // Spent before the code is judged. The rollback after a wrong code does not give the attempt
      // back.
      attempts.spend(staff.user.id);
      const used = accepted(staff, typed, now());
      // The token is not spent yet, so a mistyped code can be corrected with the same one.
      if (!used) throw new Refusal(422, 'two_factor_invalid');
      attempts.forget(staff.user.id);
      // Without this, the same code would be accepted again.
      await tx.run(update(credentials, used, sql`user_id = ${staff.user.id}`));
      await spendProofToken(tx, 'second_factor', ticket);
      // Passes on this one member, because the shop was settled before the challenge. The flag
      // keeps admit from asking for a code again.
      return admit(tx, context, [staff], device, { secondFactorGiven: true });
    });
    return c.json(answer);
  });
}

/** The changes that mark a correct code as used. Undefined for a wrong code. */
function accepted(
  { credentials: { twoFactorSecret, twoFactorStep, recoveryCodes } }: StaffMember,
  { code, recoveryCode }: { code: string; recoveryCode: string },
  now: number,
): PartialRow<typeof credentials> | undefined {
  // When both codes are given, the recovery code alone decides.
  if (recoveryCode) {
    const unused = readTexts(recoveryCodes);
    const hash = recoveryCodeHash(recoveryCode);
    if (!unused.includes(hash)) return undefined;
    // Dropping the hash from the list makes a recovery code count once.
    return { recoveryCodes: JSON.stringify(unused.filter((other) => other !== hash)) };
  }
  // The codes just before and after the current one are accepted too: clocks differ, and typing takes time.
  const current = totpStep(now);
  // Only steps later than the last used one count. If step 100 was used and the clock is at 101, a
  // code of 101 or 102 passes, and the one of 100 does not.
  const step = [current, current - 1, current + 1].find(
    (near) => near > twoFactorStep && totpCode(twoFactorSecret ?? '', near) === code,
  );
  // Storing the step closes it and the earlier ones. A code accepted one step ahead thus also
  // rules out the current one.
  return step === undefined ? undefined : { twoFactorStep: step };
}

/**
 * Small letters and a hyphen make no difference: abcd-efgh and ABCDEFGH give the same hash. Only
 * the first hyphen is removed.
 */
function recoveryCodeHash(code: string): string {
  return hashOf('recovery', code.replace('-', '').toUpperCase());
}
