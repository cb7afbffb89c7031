import type { ApiClient } from '#core/api/api-client.ts';
import { ApiError } from '#core/api/api-error.ts';
import { url } from '#core/api/url.ts';
import { isJsonObject } from '#core/data/json.ts';
import { asObject, InvalidAnswerError, optional, required } from '#core/data/json-fields.ts';
import {
  type IssueResolution,
  type PullPage,
  type PushAnswer,
  type PushRequest,
  type PushResult,
  type ReferenceReservation,
  readPullPage,
  readPushAnswer,
  readPushResult,
  readReservation,
  readSnapshotInfo,
  type SnapshotInfo,
} from './sync-messages.ts';
import type { WireRow } from './wire.ts';

/** The server's calls for the sync. */
export interface SyncApi {
  push(request: PushRequest): Promise<PushAnswer>;
  /** With `columns`, the server may leave out all others but the id. */
  pull(
    cursor: string | undefined,
    tables?: readonly string[],
    columns?: readonly string[],
  ): Promise<PullPage>;
  reserveReferences(sequence: string): Promise<ReferenceReservation>;
  createSnapshot(): Promise<SnapshotInfo>;
  getSnapshot(id: string): Promise<SnapshotInfo>;
  /** The file from this byte on, or whole when the server cannot resume. */
  downloadSnapshot(id: string, from: number): Promise<Response>;
  resolveIssue(opId: string, resolution: IssueResolution): Promise<{ retryResult: PushResult | undefined }>;
  /** The row of a refused operation as the server has it. */
  findIssueServerRow(opId: string, entity: string): Promise<WireRow | undefined>;
}

const headers = { 'X-Sync-Protocol': '1' };
const PAGE_SIZE = 500;

export function createSyncApi(api: ApiClient): SyncApi {
  return {
    async push(request) {
      const path = '/api/v1/sync/push';
      const call = { method: 'POST', path, id: request.batch_id, body: request, headers } as const;
      return readPushAnswer(await api.call(call));
    },
    async pull(cursor, tables, columns) {
      const query = {
        since: cursor,
        limit: PAGE_SIZE,
        tables: tables?.join(','),
        columns: columns?.join(','),
      };
      const page = readPullPage(await api.call({ path: '/api/v1/sync/pull', query, headers }));
      if (page.hasMore && page.nextCursor === cursor)
        throw new InvalidAnswerError('next_cursor: stands still');
      return page;
    },
    async reserveReferences(sequence) {
      const path = '/api/v1/sync/references/reserve';
      return readReservation(await api.call({ method: 'POST', path, body: { sequence }, headers }));
    },
    async createSnapshot() {
      const path = '/api/v1/sync/snapshot';
      return readSnapshotInfo(await api.call({ method: 'POST', path, body: { tables: null }, headers }));
    },
    getSnapshot: async (id) =>
      readSnapshotInfo(await api.call({ path: url`/api/v1/sync/snapshot/${id}`, headers })),
    downloadSnapshot: (id, from) =>
      api.send({
        path: url`/api/v1/sync/snapshot/${id}/download`,
        headers: from > 0 ? { ...headers, range: `bytes=${from}-` } : headers,
      }),
    async resolveIssue(opId, body) {
      const path = url`/api/v1/sync/issues/${opId}/resolve`;
      const answer = asObject(await api.call({ method: 'POST', path, body, headers }));
      required(answer, 'resolution', 'text');
      const result = answer.retry_result;
      return { retryResult: isJsonObject(result) ? readPushResult(result) : undefined };
    },
    async findIssueServerRow(opId, entity) {
      for (let cursor: string | undefined; ; ) {
        const query = { 'filter[entity]': entity, limit: 100, cursor };
        const page = asObject(await api.call({ path: '/api/v1/sync/issues', query, headers }));
        const found = required(page, 'data', 'list')
          .map(asObject)
          .find((issue) => issue.op_id === opId);
        if (found) return optional(found, 'server_row', 'object') as WireRow | undefined;
        const next = optional(page, 'next_cursor', 'text');
        if (!next || next === cursor) return undefined;
        cursor = next;
      }
    },
  };
}

/** Gives `undefined` for what the server may have forgotten: `api.getSnapshot(id).catch(nothingIfUnknown)`. */
export function nothingIfUnknown(error: unknown): undefined {
  if (!(error instanceof ApiError) || error.kind !== 'notFound') throw error;
}
