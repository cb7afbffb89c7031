import { createHash, randomBytes } from 'node:crypto';

/** A secret that nobody can guess. The server keeps its hash alone. */
export function newToken(): string {
  return randomBytes(32).toString('base64url');
}

export function hashOf(...parts: readonly (string | Uint8Array)[]): string {
  const hash = createHash('sha256');
  // With its length before it, no part can pass for two.
  for (const part of parts) hash.update(`${part.length}:`).update(part);
  return hash.digest('base64url');
}
