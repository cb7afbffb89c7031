import type { Reader, Writer } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import type { ServerContext } from '../../context.ts';
import { type StaffMember, staffWhere } from '../staff.ts';
import { issueProofToken, type ProofKind, readProofToken } from './proof-tokens.ts';

// Tokens that stand for people with the passwords and PINs that they have now. Once one of these changes, nobody can go on
// with a sign-in that began with the old one.

export function issuePersonalToken(
  write: Writer,
  context: ServerContext,
  kind: ProofKind,
  people: readonly StaffMember[],
  lifetime?: number,
): Promise<string> {
  return issueProofToken(write, context, kind, people.map(subjectOf), lifetime);
}

/** The people of a token, and whether it is outdated because one of them has another password or PIN since. */
export async function readPersonalToken(
  read: Reader,
  context: ServerContext,
  kind: ProofKind,
  token: string,
): Promise<{ people: StaffMember[]; isOutdated: boolean }> {
  const subjects = (await readProofToken(read, context, kind, token)) ?? [];
  const userIds = subjects.map((subject) => subject.split(' ')[0]!);
  const people = await staffWhere(read, sql`user.id IN ${userIds}`);
  return { people, isOutdated: !people.every((staff) => subjects.includes(subjectOf(staff))) };
}

function subjectOf({ user }: StaffMember): string {
  return `${user.id} ${user.credentialsVersion}`;
}
