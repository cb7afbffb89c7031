/*
 * Creates SMS codes and checks them. A request stores one row per phone and purpose, with the
 * code's hash, its failures and its expiry; a newer code replaces it. A check counts the attempt
 * on that row first, then compares, and trades a correct code for a proof token of the same
 * purpose. The hourly limit is kept apart from the row, in an Attempts object shared by all
 * requests.
 */
import { randomInt } from 'node:crypto';
import { Hono } from 'hono';
import { required } from '#core/data/json-fields.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { update, upsert } from '#core/db/write.ts';
import { HOUR } from '#core/time/durations.ts';
import type { OpenCall, ServerContext } from '../../context.ts';
import { Attempts } from '../../http/attempts.ts';
import { hashOf } from '../../http/hash.ts';
import { jsonBody } from '../../http/json-body.ts';
import { Refusal } from '../../http/refusal.ts';
import { oneTimeCodes } from '../../store/server-tables.ts';
import { phoneIn } from '../fields.ts';
import { hasAccount, staffWhere } from '../staff.ts';
import { issueProofToken } from './proof-tokens.ts';

/**
 * Both the type and the check of incoming text come from this list. Each entry is also a kind of
 * proof token.
 */
const purposes = ['signup', 'login', 'password_reset', 'phone_change'] as const;

export type CodePurpose = (typeof purposes)[number];

const LENGTH = 6;
const LIFETIME = 10 * 60_000;
const REST = 60_000;
/**
 * A correct code is still accepted on the fifth attempt, but a fifth wrong one ends the code.
 */
const MOST_FAILURES = 5;

/**
 * Sends codes that prove a phone number, and exchanges a correct code for a proof that the next step accepts. The SMS
 * go to the log.
 */
export function oneTimeCodeCalls(context: ServerContext): Hono<OpenCall> {
  const { database, now, log } = context;
  // Keyed by phone alone, so the purposes share the five codes an hour.
  const perHour = new Attempts(now, 5, HOUR);

  return new Hono<OpenCall>()
    .post('/auth/otp/request', async (c) => {
      const body = await jsonBody(c);
      const phone = phoneIn(body);
      const purpose = purposeIn(required(body, 'purpose', 'text'));
      if (purpose === 'signup' && (await hasAccount(database, phone, now())))
        throw new Refusal(422, 'phone_already_registered');
      const last = await latestCode(phone, purpose);
      // For a code sent 20 seconds ago, 40,000 ms remain and the caller is told 40 seconds. With
      // no earlier code the sum is far below zero.
      const rest = (last?.sentAt ?? 0) + REST - now();
      if (rest > 0) {
        throw new Refusal(429, 'otp_resend_too_soon', { meta: { retry_after: Math.ceil(rest / 1000) } });
      }
      // Spent only after the rest period was checked, so impatient repeats do not use up the hour.
      perHour.spend(phone, 'otp_rate_limited');
      // The upper bound is excluded, so the number has at most six digits; 42 becomes 000042.
      const code = String(randomInt(10 ** LENGTH)).padStart(LENGTH, '0');
      const sentAt = now();
      const row = { phone, purpose, codeHash: hashOf(phone, code), failures: 0 };
      // Stored for unknown numbers too, so that they meet the same waiting times. The zero
      // failures in the row give a new code its full attempts.
      await database.run(upsert(oneTimeCodes, { ...row, sentAt, expiresAt: sentAt + LIFETIME }));
      // The answer is always the same, so that nobody can find out who has an account.
      const isKnown = (await staffWhere(database, sql`user.phone = ${phone}`)).length > 0;
      // Signing up and changing a number concern phones that may have no account yet. For the
      // other purposes an unknown number gets no SMS.
      const isWanted = isKnown || purpose === 'signup' || purpose === 'phone_change';
      if (isWanted) log(`SMS to ${phone}: your Tolvanix code is ${code}`);
      return c.json({ phone, resend_in: REST / 1000, length: LENGTH });
    })
    .post('/auth/otp/verify', async (c) => {
      const body = await jsonBody(c);
      const phone = phoneIn(body);
      const purpose = purposeIn(required(body, 'purpose', 'text'));
      // Must come before the code is read and compared. Where no row exists the count is 0, and
      // the missing code is refused next.
      const failures = await countAttempt(phone, purpose);
      const sent = await latestCode(phone, purpose);
      if (!sent || sent.expiresAt <= now()) throw new Refusal(422, 'otp_expired');
      if (failures > MOST_FAILURES) throw new Refusal(422, 'otp_attempts_exceeded');
      if (sent.codeHash !== hashOf(phone, required(body, 'code', 'text'))) {
        // Failures run from 1 to 5 here, so the third wrong code leaves 2.
        const left = MOST_FAILURES - failures;
        if (left === 0) throw new Refusal(422, 'otp_attempts_exceeded');
        throw new Refusal(422, 'otp_invalid', { meta: { attempts_left: left } });
      }
      const ticket = await database.transaction(async (tx) => {
        // The row is expired, not deleted: its sending time still holds back the next request. In
        // one transaction with the ticket, the code stays usable if issuing fails.
        await tx.run(
          update(oneTimeCodes, { expiresAt: now() }, sql`phone = ${phone} AND purpose = ${purpose}`),
        );
        return issueProofToken(tx, context, purpose, [phone]);
      });
      return c.json({ otp_ticket: ticket });
    });

  function latestCode(phone: string, purpose: CodePurpose) {
    return database.first(
      sql`SELECT * FROM ${oneTimeCodes} WHERE phone = ${phone} AND purpose = ${purpose}`,
      oneTimeCodes,
    );
  }

  /** Counted before the code is compared, so that many guesses sent at once all count. */
  async function countAttempt(phone: string, purpose: CodePurpose): Promise<number> {
    // Adding and reading happen in one statement, so two guesses at the same moment get different
    // counts.
    const counted = await database.first(
      sql`UPDATE ${oneTimeCodes} SET failures = failures + 1
          WHERE phone = ${phone} AND purpose = ${purpose} RETURNING failures`,
      pick(oneTimeCodes, 'failures'),
    );
    return counted?.failures ?? 0;
  }
}

function purposeIn(text: string): CodePurpose {
  const purpose = purposes.find((known) => known === text);
  if (!purpose) throw new Refusal(422, 'validation_failed', { detail: 'purpose: unknown' });
  return purpose;
}
