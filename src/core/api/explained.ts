import type { Text } from '#core/l10n/text.ts';
import { ApiError, type ApiErrorKind, isOutOfReach } from './api-error.ts';
import { ServerNeeded } from './server-needed.ts';

/** What to say for each kind of failure. */
interface Words {
  readonly offline?: Text;
  readonly ownerOnly?: Text;
  readonly forbidden?: Text;
  readonly rateLimited?: Text;
  /** If missing, a form shows the server's objections at its fields. */
  readonly invalid?: Text;
  readonly other: Text;
}

const reasons: Partial<Record<ApiErrorKind, keyof Words>> = {
  unauthenticated: 'forbidden',
  forbidden: 'forbidden',
  rateLimited: 'rateLimited',
  validation: 'invalid',
};

/**
 * Replaces the error text by words that fit what the user wanted.
 *
 *     await explained(api.download(job), { offline: texts.needsServer, other: texts.notLoaded });
 */
export async function explained<T>(work: Promise<T>, words: Words): Promise<T> {
  try {
    return await work;
  } catch (error) {
    if (!(error instanceof ApiError)) throw error;
    if (isOutOfReach(error)) throw new ServerNeeded(words.offline ?? words.other);
    const { kind, code, status } = error;
    const reason = code === 'owner_only' ? 'ownerOnly' : (reasons[kind] ?? 'other');
    if (reason === 'invalid' && !words.invalid) throw error;
    throw new ApiError(kind, code, { status }, words[reason] ?? words.other);
  }
}
