import type { Text } from '#core/l10n/text.ts';
import { ApiError, type ApiErrorKind, isOutOfReach } from './api-error.ts';
import { ServerNeeded } from './server-needed.ts';

/** What is said of each way in which the server can fail to do something. */
interface Words {
  readonly offline?: Text;
  readonly ownerOnly?: Text;
  readonly forbidden?: Text;
  readonly rateLimited?: Text;
  /** Without, what it refuses of a form's fields is told at those. */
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
 * Says why the server did not do something in words of its own.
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
