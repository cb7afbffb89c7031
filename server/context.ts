import { randomBytes } from 'node:crypto';
import { argon2 } from '#core/auth/verifier/argon2.ts';
import { type CredentialHasher, credentialHasher } from '#core/auth/verifier/credential-hasher.ts';
import type { Database } from '#core/db/database.ts';
import { HOUR } from '#core/time/durations.ts';
import type { Member } from './accounts/member.ts';
import { BackgroundWork } from './background-work.ts';
import { Attempts } from './http/attempts.ts';
import { ShopChannels } from './realtime/shop-channels.ts';
import { shopRules } from './rules/index.ts';
import { memoryFiles, type UploadedFiles } from './store/file-folder.ts';
import type { ShopRules } from './sync/push.ts';

/** What every call of the server works with. */
export interface ServerContext {
  readonly database: Database;
  readonly now: () => number;
  /** Receives what a real server would send, such as an SMS. */
  readonly log: (line: string) => void;
  readonly hasher: CredentialHasher;
  /** Wrong passwords, by member, or by phone number if nobody has it. */
  readonly passwordAttempts: Attempts;
  /** SMS and mails that members have sent to a number or an address that they typed in. */
  readonly messageAttempts: Attempts;
  /** How long an access token lasts, in milliseconds. */
  readonly accessLifetime: number;
  readonly shopRules: ShopRules;
  readonly files: UploadedFiles;
  /** Seals unlock codes, and signs the addresses of files. */
  readonly key: Uint8Array;
  /** How devices hear of each other's changes at once. */
  readonly channels: ShopChannels;
  /** Work that goes on after its request was answered. */
  readonly background: BackgroundWork;
}

export type ContextOptions = Partial<ServerContext> & Pick<ServerContext, 'database'>;

export function serverContext({ now = Date.now, ...options }: ContextOptions): ServerContext {
  const { key = randomBytes(32) } = options;
  return {
    now,
    log: console.log,
    hasher: credentialHasher(argon2),
    passwordAttempts: new Attempts(now, 10, 15 * 60_000),
    messageAttempts: new Attempts(now, 5, HOUR),
    accessLifetime: 15 * 60_000,
    shopRules,
    files: memoryFiles(),
    key,
    channels: new ShopChannels(key),
    background: new BackgroundWork(),
    ...options,
  };
}

/** A call that anybody may make. */
export interface OpenCall {
  Variables: { member: Member | undefined };
}

/** A call that only a signed-in member can make: `c.get('member')`. */
export interface MemberCall {
  Variables: { member: Member };
}
