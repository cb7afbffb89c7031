import { ApiError, isOutOfReach } from '#core/api/api-error.ts';

export type ServerExportFailure = 'offline' | 'ownerOnly' | 'rateLimited' | 'forbidden' | 'invalid' | 'other';

/** Why the server did not make or give a file; nothing for an error that is not the server's. */
export function exportFailure(error: unknown): ServerExportFailure | undefined {
  if (!(error instanceof ApiError)) return undefined;
  if (isOutOfReach(error)) return 'offline';
  if (error.kind === 'forbidden') return error.code === 'owner_only' ? 'ownerOnly' : 'forbidden';
  if (error.kind === 'unauthenticated') return 'forbidden';
  if (error.kind === 'validation') return 'invalid';
  return error.kind === 'rateLimited' ? 'rateLimited' : 'other';
}
