import { readTexts } from '#core/data/json.ts';
import type { Reader, Writer } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { insert } from '#core/db/write.ts';
import type { ServerContext } from '../../context.ts';
import { hashOf, newToken } from '../../http/hash.ts';
import { proofTokens } from '../../store/server-tables.ts';
import type { CodePurpose } from './one-time-codes.ts';

const LIFETIME = 15 * 60_000;

/** What was proved. Each purpose of a code sent by SMS has its own kind. */
export type ProofKind =
  CodePurpose | 'shops' | 'second_factor' | 'email' | 'password_link' | 'quote' | 'invitation';

/**
 * Returns a token that stands for what somebody has proved, such as their phone number. The next step of a sign-in
 * accepts it, or the page behind a link. The app calls it a ticket. `subjects` says for whom or what the proof counts.
 */
export async function issueProofToken(
  write: Writer,
  { now }: ServerContext,
  kind: ProofKind,
  subjects: readonly string[],
  lifetime = LIFETIME,
): Promise<string> {
  const token = newToken();
  await write.run(sql`DELETE FROM ${proofTokens} WHERE expires_at <= ${now()}`);
  const proof = {
    hash: hashOf(kind, token),
    subjects: JSON.stringify(subjects),
    expiresAt: now() + lifetime,
  };
  await write.run(insert(proofTokens, proof));
  return token;
}

/** The subjects of a proof that is still valid. */
export async function readProofToken(
  read: Reader,
  { now }: ServerContext,
  kind: ProofKind,
  token: string,
): Promise<string[] | undefined> {
  const proof = await read.first(
    sql`SELECT * FROM ${proofTokens} WHERE hash = ${hashOf(kind, token)} AND expires_at > ${now()}`,
    proofTokens,
  );
  return proof && readTexts(proof.subjects);
}

/** Uses up a proof that counts once. If the transaction fails, the proof stays valid. */
export async function spendProofToken(write: Writer, kind: ProofKind, token: string): Promise<void> {
  await write.run(sql`DELETE FROM ${proofTokens} WHERE hash = ${hashOf(kind, token)}`);
}
