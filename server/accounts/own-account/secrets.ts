/*
 * Turns a new password or PIN into a stored verifier. Callers hash first, outside the transaction,
 * then pass the result to replaceSecrets for each member record it applies to.
 */
import { passwordProblem } from '#core/auth/password-problem.ts';
import { pinProblem } from '#core/auth/pin-rules.ts';
import type { Transaction } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import type { PartialRow } from '#core/db/table.ts';
import { users } from '#core/db/tables/users.ts';
import { update } from '#core/db/write.ts';
import type { ServerContext } from '../../context.ts';
import { invalid } from '../../http/refusal.ts';
import { inShopOn } from '../../in-shop.ts';
import { credentials } from '../../store/server-tables.ts';
import type { StaffMember } from '../staff.ts';
import { passwordProblems, pinProblems } from '../texts.ts';
import { freshPin } from './pins.ts';

export async function hashNewPassword({ hasher }: ServerContext, password: string): Promise<string> {
  // The problem found is the key to the message shown beside the field.
  const problem = passwordProblem(password);
  if (problem) throw invalid({ password: passwordProblems[problem] });
  return hasher.makeVerifier(password);
}

export async function hashNewPin({ hasher }: ServerContext, pin: string): Promise<string> {
  const problem = pinProblem(pin);
  if (problem) throw invalid({ pin: pinProblems[problem] });
  return hasher.makeVerifier(pin);
}

/**
 * Stores a member's new password or PIN. Returns the new version of their credentials: devices forget the old ones when
 * it rises.
 */
export async function replaceSecrets(
  tx: Transaction,
  context: ServerContext,
  { user, shop }: StaffMember,
  secrets: PartialRow<typeof credentials>,
): Promise<number> {
  // freshPin is spread last, so a new password also lifts a PIN pause or a PIN that was switched
  // off.
  await tx.run(update(credentials, { ...secrets, ...freshPin }, sql`user_id = ${user.id}`));
  return inShopOn(tx, context, shop.id, async (writer) => {
    // Read through the same transaction that writes it: 4 becomes 5. The user must exist in this
    // shop, or this throws.
    const credentialsVersion = (await writer.read(users, user.id))!.credentialsVersion + 1;
    await writer.update(users, user.id, { credentialsVersion });
    return credentialsVersion;
  });
}
