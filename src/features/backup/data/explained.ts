import { exportFailure, type ServerExportFailure } from '#core/export/export-failure.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import type { Text } from '#core/l10n/text.ts';

/** What is said of each way in which the server can fail to do something. */
type Words = Partial<Record<ServerExportFailure, Text>> & { readonly other: Text };

/** The server did not do it, in the words of what it was asked for. */
export class ServerExportException extends ExplainedError {
  override name = 'ServerExportException';
  readonly failure: ServerExportFailure;

  constructor(failure: ServerExportFailure, words: Text) {
    super(`ServerExportException(${failure})`, words);
    this.failure = failure;
  }
}

/**
 * Says why the server did not do something in words of its own. What it refuses of a form's fields stays as it is, unless
 * there are words for `invalid`.
 *
 *     await explained(api.download(job), { offline: texts.needsServer, other: texts.notLoaded });
 */
export async function explained<T>(work: Promise<T>, words: Words): Promise<T> {
  try {
    return await work;
  } catch (error) {
    const failure = exportFailure(error);
    if (!failure || (failure === 'invalid' && !words.invalid)) throw error;
    throw new ServerExportException(failure, words[failure] ?? words.other);
  }
}
