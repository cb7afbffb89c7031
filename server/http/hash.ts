import { createHash, randomBytes } from 'node:crypto';

/** A random secret. The server stores only its hash. */
export function newToken(): string {
  return randomBytes(32).toString('base64url');
}

export function hashOf(...parts: readonly (string | Uint8Array)[]): string {
  const hash = createHash('sha256');
  // The length before each part keeps `ab` + `c` and `a` + `bc` apart.
  for (const part of parts) hash.update(`${part.length}:`).update(part);
  return hash.digest('base64url');
}
