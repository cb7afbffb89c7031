import type { JsonObject } from '#core/data/json.ts';
import { optional } from '#core/data/json-fields.ts';
import { sql } from '#core/db/sql.ts';
import { fieldRequired } from '#core/ui/fields/field-errors.ts';
import type { ServerContext } from '../../context.ts';
import { invalid, Refusal } from '../../http/refusal.ts';
import type { Member } from '../member.ts';
import { type StaffMember, staffWhere } from '../staff.ts';
import { noPasswordYet, pinResting, wrongPassword, wrongPin } from '../texts.ts';
import { checkPin } from './pins.ts';

/**
 * The account of the member who makes the call, after they have proved who they are with their password, or with their
 * PIN if they have no password. Somebody who uses the same password in several shops has one account for all of them.
 * Their current shop comes first.
 */
export async function provenAccount(
  context: ServerContext,
  { userId }: Member,
  body: JsonObject,
): Promise<readonly [StaffMember, ...StaffMember[]]> {
  const { database } = context;
  const [staff] = await staffWhere(database, sql`user.id = ${userId}`);
  if (!staff) throw new Refusal(404, 'not_found');
  const password = optional(body, 'current_password', 'text');
  if (staff.credentials.passwordHash === null) {
    if (password) throw invalid({ current_password: noPasswordYet });
    const pin = optional(body, 'current_pin', 'text');
    if (!pin) throw invalid({ current_pin: fieldRequired });
    await checkPin(context, userId, pin).catch((error) => {
      if (!(error instanceof Refusal)) throw error;
      throw invalid({ current_pin: error.code === 'pin_locked' ? pinResting : wrongPin });
    });
    return [staff];
  }
  if (!password) throw invalid({ current_password: fieldRequired });
  const known = await withPassword(context, staff.user.phone, password);
  if (!known.some(({ user }) => user.id === userId)) throw invalid({ current_password: wrongPassword });
  return [staff, ...known.filter(({ user }) => user.id !== userId)];
}

/**
 * The members with this phone number and password: one for each shop that the person works in. Each counts wrong
 * passwords by itself. Anybody can open a shop and add somebody else's number there, so what is right in one shop clears
 * nothing in another.
 */
export async function withPassword(
  { database, hasher, passwordAttempts }: ServerContext,
  phone: string,
  password: string,
): Promise<StaffMember[]> {
  const people = await staffWhere(database, sql`user.phone = ${phone}`);
  // An unknown number is refused like a known one, so that nobody can find out who has an account.
  if (people.length === 0) passwordAttempts.spend(phone);
  const found: StaffMember[] = [];
  let tooMany: Refusal | undefined;
  for (const staff of people) {
    const { user, credentials } = staff;
    const refusal = passwordAttempts.refusal(user.id);
    tooMany ??= refusal;
    if (refusal || credentials.passwordHash === null) continue;
    if (!(await hasher.check(password, credentials.passwordHash))) continue;
    passwordAttempts.forget(user.id);
    found.push(staff);
  }
  if (tooMany && found.length === 0) throw tooMany;
  return found;
}

/** Whether this is the member's password. Wrong ones count as attempts to sign in. */
export async function hasPassword(
  context: ServerContext,
  { user }: StaffMember,
  password: string,
): Promise<boolean> {
  const found = await withPassword(context, user.phone, password);
  return found.some((staff) => staff.user.id === user.id);
}
