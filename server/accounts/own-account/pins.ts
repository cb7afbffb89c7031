/*
 * Limits how often a PIN can be guessed, with a failure count and a pause stored beside the PIN
 * hash. checkPin books each attempt as wrong in a transaction, compares the hash after it, and
 * clears the count if the PIN was right.
 */
import { afterWrongPins, type WrongPin } from '#core/auth/pin-rules.ts';
import { sql } from '#core/db/sql.ts';
import { update } from '#core/db/write.ts';
import type { ServerContext } from '../../context.ts';
import { Refusal } from '../../http/refusal.ts';
import { credentials } from '../../store/server-tables.ts';

/** Checks a member's PIN. Wrong PINs lead to longer and longer pauses, until only the password is accepted. */
export async function checkPin(context: ServerContext, userId: string, pin: string): Promise<void> {
  const { database, hasher, now } = context;
  const own = sql`user_id = ${userId}`;
  // The attempt is counted before the PIN is checked, so that many guesses sent at once all count.
  const attempt = await database.transaction(async (tx) => {
    const known = await tx.first(sql`SELECT * FROM ${credentials} WHERE ${own}`, credentials);
    if (!known?.pinHash) throw new Refusal(404, 'not_found');
    if (afterWrongPins(known.pinFailures) === 'off') throw refusalOf('off');
    // Without a stored pause the rest is negative and nobody waits. With 29,500 ms left, the
    // member is told 30 seconds.
    const rest = (known.pinLockedUntil ?? 0) - now();
    if (rest > 0) throw refusalOf({ lockedFor: Math.ceil(rest / 1000) });
    const pinFailures = known.pinFailures + 1;
    const ifWrong = afterWrongPins(pinFailures);
    // While attempts are left there is no pause, so the lock time is simply now.
    const seconds = ifWrong !== 'off' && 'lockedFor' in ifWrong ? ifWrong.lockedFor : 0;
    await tx.run(update(credentials, { pinFailures, pinLockedUntil: now() + seconds * 1000 }, own));
    return { pinHash: known.pinHash, ifWrong };
  });
  if (!(await hasher.check(pin, attempt.pinHash))) throw refusalOf(attempt.ifWrong);
  await database.run(update(credentials, freshPin, own));
}

/**
 * Also stored with each new password or PIN, which ends a pause.
 */
export const freshPin = { pinFailures: 0, pinLockedUntil: null };

function refusalOf(outcome: WrongPin): Refusal {
  if (outcome === 'off') return new Refusal(422, 'pin_locked');
  if ('lockedFor' in outcome) {
    return new Refusal(422, 'pin_locked', { meta: { retry_after: outcome.lockedFor } });
  }
  return new Refusal(422, 'pin_invalid', { meta: { attempts_left: outcome.attemptsLeft } });
}
