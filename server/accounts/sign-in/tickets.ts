import { readTexts } from '#core/data/json.ts';
import type { Reader, Writer } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { insert } from '#core/db/write.ts';
import type { ServerContext } from '../../context.ts';
import { hashOf, newToken } from '../../http/hash.ts';
import { tickets } from '../../store/server-tables.ts';
import type { CodePurpose } from './one-time-codes.ts';

const LIFETIME = 15 * 60_000;

/** What a ticket is good for. The codes sent by SMS each have their own. */
type TicketKind =
  CodePurpose | 'shops' | 'second_factor' | 'email' | 'password_link' | 'quote' | 'invitation';

/** Gives the next step of a sign-in something to build on. The subjects are what the ticket speaks for. */
export async function issueTicket(
  write: Writer,
  { now }: ServerContext,
  kind: TicketKind,
  subjects: readonly string[],
  lifetime = LIFETIME,
): Promise<string> {
  const token = newToken();
  await write.run(sql`DELETE FROM ${tickets} WHERE expires_at <= ${now()}`);
  const ticket = {
    hash: hashOf(kind, token),
    subjects: JSON.stringify(subjects),
    expiresAt: now() + lifetime,
  };
  await write.run(insert(tickets, ticket));
  return token;
}

/** The subjects of a ticket that still counts. */
export async function readTicket(
  read: Reader,
  { now }: ServerContext,
  kind: TicketKind,
  token: string,
): Promise<string[] | undefined> {
  const ticket = await read.first(
    sql`SELECT * FROM ${tickets} WHERE hash = ${hashOf(kind, token)} AND expires_at > ${now()}`,
    tickets,
  );
  return ticket && readTexts(ticket.subjects);
}

/** For a ticket that serves once. Inside a transaction that fails later, it counts again. */
export async function tearTicket(write: Writer, kind: TicketKind, token: string): Promise<void> {
  await write.run(sql`DELETE FROM ${tickets} WHERE hash = ${hashOf(kind, token)}`);
}
