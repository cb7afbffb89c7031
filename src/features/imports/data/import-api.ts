/*
 * Wraps the server's import endpoints in functions that give jobs, first rows or files. Calls
 * about one import go through `seen`, which reads the job, fetches its first rows once it is
 * `ready`, and lets `explained` turn failures into errors with words for the user. The list and
 * the files use `explained` directly. No state is kept here, so progress shows only when `look` is
 * called again.
 */
import { fileIn } from '#core/api/answer-file.ts';
import type { ApiClient } from '#core/api/api-client.ts';
import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { ApiError, isOutOfReach } from '#core/api/api-error.ts';
import { dataIn, listIn } from '#core/api/own-answer.ts';
import { sendFiles } from '#core/api/send-files.ts';
import { ServerNeeded } from '#core/api/server-needed.ts';
import { url } from '#core/api/url.ts';
import type { ImportEncoding, ImportType } from '#core/codes/imports.ts';
import { InvalidAnswerError } from '#core/data/json-fields.ts';
import { newId } from '#core/data/new-id.ts';
import { mimeOf } from '#core/export/mime-of.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import { connectionRequired } from '#core/l10n/messages.ts';
import { type Language, text } from '#core/l10n/text.ts';
import { service } from '#core/providers/index.ts';
import { type ServerAction, serverActionProvider } from '#core/sync/server-action.ts';
import { type ImportJob, type ImportRow, readImportRow, readJob } from './import-job.ts';
import type { ImportChoices } from './import-work.ts';

/** A file to import. Sending it again with the same id does not create another import. */
export interface ImportUpload {
  readonly id: string;
  readonly type: ImportType;
  readonly file: File;
  /** If undefined, the server recognises the encoding. */
  readonly encoding: ImportEncoding | undefined;
}

/** An import, with its first rows once they are checked. */
export interface SeenImport {
  readonly job: ImportJob;
  readonly rows?: readonly ImportRow[];
}

/**
 * Follows from the factory below, so a method added there is part of the type at once.
 */
export type ImportApi = ReturnType<typeof createImportApi>;

/** Calls the server, which reads the files and imports them: `container.read(importApiProvider).run(job.id)`. */
export const importApiProvider = service('importApi', (ref) =>
  createImportApi(ref.watch(apiClientProvider), ref.watch(serverActionProvider)),
);

export function createImportApi(client: ApiClient, server: Pick<ServerAction, 'act' | 'change' | 'ask'>) {
  /** Also fetches the first rows of an import if they are checked. */
  async function withRows(asking: Promise<ImportJob>): Promise<SeenImport> {
    // If the request for the rows fails, the whole call fails, although the action before it was
    // carried out.
    const job = await asking;
    if (job.status !== 'ready') return { job };
    const path = url`/api/v1/imports/${job.id}/preview`;
    return { job, rows: await client.call({ path, read: (answer) => listIn(answer).map(readImportRow) }) };
  }
  const read = (answer: unknown) => readJob(dataIn(answer));
  // Refuses an answer about another import, so that the page can't switch to it by mistake. An
  // answer without an id reads as an empty one and is refused too.
  const readOf = (jobId: string) => (answer: unknown) => {
    const job = read(answer);
    if (job.id !== jobId) throw new InvalidAnswerError('another import');
    return job;
  };
  // `explained` is outermost, so a failure to fetch the rows gets its words as well.
  const seen = (asking: Promise<ImportJob>) => explained(withRows(asking));
  // Each call makes a new id, unlike `upload`, where the caller holds on to the id in order to
  // send the same file again.
  const act = (jobId: string, action: 'run' | 'cancel' | 'undo') =>
    seen(
      server.act({
        id: newId(),
        path: url`/api/v1/imports/${jobId}/${action}`,
        body: {},
        read: readOf(jobId),
      }),
    );
  // The name is chosen here, and the type follows from its ending. Reading the body happens inside
  // the chain, so that its errors are explained too.
  const file = (path: string, name: string, query?: Readonly<Record<string, string>>) =>
    explained(
      client
        .send({ path, query })
        .then(async (answer) => new File([await fileIn(answer)], name, { type: mimeOf(name) })),
    );

  return {
    /** The shop's imports, newest first. */
    list: (): Promise<readonly ImportJob[]> =>
      explained(client.call({ path: '/api/v1/imports', read: (answer) => listIn(answer).map(readJob) })),
    look: (jobId: string) => seen(client.call({ path: url`/api/v1/imports/${jobId}`, read: readOf(jobId) })),
    upload({ id, type, file, encoding }: ImportUpload): Promise<SeenImport> {
      const body = new FormData();
      body.append('type', type);
      // Wrapped again so that the type follows from the file's name: the type that a browser gives
      // depends on the system and may be empty.
      body.append('file', new File([file], file.name, { type: mimeOf(file.name) }));
      // Appending undefined would send the word "undefined", so the field is left out.
      if (encoding) body.append('encoding', encoding);
      // Uses `read` without a check of the id, as the import's own id is known only from this
      // answer. The `id` sent along belongs to the upload.
      return seen(sendFiles(client, { method: 'POST', path: '/api/v1/imports', id, body, read }));
    },
    /** Lets the server check all rows, for the branch where the member works. */
    check(
      job: ImportJob,
      { mapping, duplicates, updatesQuantities }: ImportChoices,
      branchId: string | undefined,
    ): Promise<SeenImport> {
      // Only an import of parts has quantities to update; the other types send no options.
      const options = job.type === 'parts' ? { update_quantities: updatesQuantities } : {};
      const body = { mapping, duplicate_strategy: duplicates, options, branch_id: branchId };
      const path = url`/api/v1/imports/${job.id}/mapping`;
      return seen(server.change({ method: 'PUT', path, body, read: readOf(job.id) }));
    },
    run: (jobId: string) => act(jobId, 'run'),
    cancel: (jobId: string) => act(jobId, 'cancel'),
    undo: (jobId: string) => act(jobId, 'undo'),
    /** An empty file with the right columns, in the chosen language. */
    template(type: ImportType, locale: Language, format: 'xlsx' | 'csv'): Promise<File> {
      // Only `csv` is named in the query; spreading `false` adds nothing. For parts in Arabic as
      // CSV, the file is called `modele-parts-ar.csv`.
      const query = { locale, ...(format === 'csv' && { format }) };
      return file(url`/api/v1/imports/templates/${type}`, `modele-${type}-${locale}.${format}`, query);
    },
    /** The refused rows with their errors, as a file. */
    refusedRows: ({ id, type }: ImportJob) =>
      file(url`/api/v1/imports/${id}/errors`, `import-${type}-erreurs.xlsx`),
  };
}

/** An error about the file, in the server's own words. */
class ImportRefused extends ExplainedError {
  override name = 'ImportRefused';

  /**
   * The server's sentence comes in one language only, so it stands for all three and is shown
   * whatever language the user has chosen.
   */
  constructor(cause: ApiError, words: string) {
    super(`ImportRefused: ${cause.code}`, text(words, words, words));
  }
}

async function explained<T>(asking: Promise<T>): Promise<T> {
  try {
    // Without `await`, a rejection would pass by the `catch` below.
    return await asking;
  } catch (error) {
    // Comes first, so that a missing connection is told as such and never as a refusal of the
    // file.
    if (isOutOfReach(error)) throw new ServerNeeded(connectionRequired);
    const words = error instanceof ApiError && (error.body?.detail || error.body?.title);
    // The detail is preferred to the title. Without either, or for an error that is no `ApiError`,
    // the error goes on unchanged.
    throw words ? new ImportRefused(error, words) : error;
  }
}
