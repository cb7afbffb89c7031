import { fileIn, fileOfAnswer } from '#core/api/answer-file.ts';
import type { ApiClient } from '#core/api/api-client.ts';
import { apiBaseUrlProvider, apiClientProvider } from '#core/api/api-client-provider.ts';
import { ApiError, nothingIfUnknown } from '#core/api/api-error.ts';
import { addressOpener } from '#core/api/open-address.ts';
import { dataIn, done, listIn, recordIn } from '#core/api/own-answer.ts';
import { url } from '#core/api/url.ts';
import type { JsonObject } from '#core/data/json.ts';
import { InvalidAnswerError, optional, required } from '#core/data/json-fields.ts';
import { timeOf } from '#core/data/json-values.ts';
import type { Language } from '#core/l10n/text.ts';
import { service } from '#core/providers/index.ts';
import type { Day } from '#core/time/day.ts';
import { type ExportFormat, mimeTypes } from './export-format.ts';

/** A file that the server makes, or has made. */
export interface ExportJob {
  readonly id: string;
  /** `table`, `accounting`, or a kind that this app does not know. */
  readonly type: string;
  /** `pending`, `running`, `completed`, `failed`, or another word of the server's. */
  readonly status: string;
  readonly resource: string | undefined;
  readonly format: string | undefined;
  readonly fileSize: number | undefined;
  readonly downloadUrl: string | undefined;
  readonly expired: boolean;
  readonly createdAt: number | undefined;
}

/** What the server needs to write a list by itself. */
export interface TableExportRequest {
  readonly resource: string;
  readonly columns: readonly string[];
  readonly filters: JsonObject;
  readonly format: ExportFormat;
  readonly locale: Language;
}

/** Files that the server makes from the shop's data. Failed calls throw an `ApiError`, which `explained` puts into words. */
export interface ExportsApi {
  /** The latest ones, in the server's order. */
  listExports(): Promise<ExportJob[]>;
  /** Returns the file; undefined if it takes longer. Then the member is notified when it is ready. */
  requestTableExport(request: TableExportRequest): Promise<File | undefined>;
  /** Requests the payments and invoices of a period, which the server prepares as a job. */
  requestAccountingExport(request: { from: Day; to: Day; format: ExportFormat }): Promise<void>;
  /** The latest full backups. Only the owner may see them. */
  listBackups(): Promise<ExportJob[]>;
  /** Requests a ZIP file with all data of the shop, protected by the password if there is one. */
  requestBackup(request: { includePhotos: boolean; password: string }): Promise<ExportJob>;
  download(job: ExportJob): Promise<Uint8Array<ArrayBuffer>>;
  /** Where the browser itself fetches a file that no page could hold, for an hour. Undefined if the server gives no links. */
  linkTo(job: ExportJob): Promise<string | undefined>;
}

/** How many of the latest files the server is asked for. */
export const mostExports = 10;

export const exportsApiProvider = service('exportsApi', (ref) =>
  createExportsApi(ref.watch(apiClientProvider), ref.watch(apiBaseUrlProvider)),
);

function createExportsApi(client: ApiClient, baseUrl: string): ExportsApi {
  const path = '/api/v1/exports';
  const open = addressOpener(client, baseUrl);

  const list = (path: string): Promise<ExportJob[]> =>
    client.call({ path, query: { limit: mostExports }, read: (answer) => listIn(answer).map(readExportJob) });

  return {
    listExports: () => list(path),
    listBackups: () => list('/api/v1/backups'),

    async requestTableExport(request) {
      const body = { type: 'table', ...request };
      // Sent once, so that nobody waits for retries: the app can write the list itself.
      const answer = await client.send({ method: 'POST', path, body, once: true });
      if (answer.status === 202) return undefined;
      const { resource, format } = request;
      return fileOfAnswer(answer, { name: `${resource}.${format}`, type: mimeTypes[format] });
    },

    async requestAccountingExport(body) {
      await client.call({
        method: 'POST',
        path: `${path}/accounting`,
        body,
        untilAnswered: true,
        read: done,
      });
    },

    requestBackup({ includePhotos, password }) {
      const body = { include_photos: includePhotos, ...(password && { password }) };
      return client.call({
        method: 'POST',
        path: '/api/v1/backups',
        body,
        untilAnswered: true,
        read: readRequested,
      });
    },

    async download({ downloadUrl }) {
      if (!downloadUrl) throw new ApiError('notFound', 'not_found');
      return fileIn(await open(downloadUrl));
    },

    linkTo: ({ id }) =>
      client.call({ path: url`/api/v1/exports/${id}/link`, read: readLink }).catch(nothingIfUnknown),
  };
}

function readLink(answer: unknown): string {
  return required(dataIn(answer), 'url', 'text');
}

function readRequested(value: unknown): ExportJob {
  const job = recordIn(value);
  if (!('id' in job)) throw new InvalidAnswerError('expected a job');
  return readExportJob(job);
}

function readExportJob(job: JsonObject): ExportJob {
  return {
    id: String(job.id),
    type: optional(job, 'type', 'text') ?? 'table',
    status: optional(job, 'status', 'text') ?? 'pending',
    resource: optional(job, 'resource', 'text'),
    format: optional(job, 'format', 'text'),
    fileSize: optional(job, 'file_size', 'number'),
    downloadUrl: optional(job, 'download_url', 'text'),
    expired: job.expired === true,
    createdAt: timeOf(job.created_at),
  };
}
