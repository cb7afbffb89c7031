/*
 * Turns the sync's requests into HTTP calls and checks the answers before they are used. Apart
 * from the download, each method passes a `read` function to `api.call` and gives back typed data;
 * the download goes through `api.send` and gives back the raw response. Answers that have the
 * right form but would mislead the sync, such as results of another batch or a pull cursor that
 * does not move, are refused with InvalidAnswerError. No state is kept here between calls: cursors
 * and ids come from the caller.
 */
import type { ApiClient } from '#core/api/api-client.ts';
import { unhurried } from '#core/api/api-request.ts';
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
const usual = { headers, ...unhurried };
const PAGE_SIZE = 500;

export function createSyncApi(api: ApiClient): SyncApi {
  return {
    async push(request) {
      const path = '/api/v1/sync/push';
      // The batch's own id serves as the id of the call, so sending the same batch again repeats
      // the id.
      const call = { method: 'POST', path, id: request.batch_id, body: request, ...usual } as const;
      return api.call({
        ...call,
        read(answer) {
          const pushed = readPushAnswer(answer);
          const sent = new Set(request.operations.map((operation) => operation.op_id));
          // One match is enough: with operations a and b sent, results for b alone pass, and the
          // caller has to cope with the missing a. Results for c alone are refused, and so is an
          // empty list, since `some` finds nothing in it.
          if (!pushed.results.some(({ opId }) => sent.has(opId)))
            throw new InvalidAnswerError('results: of another batch');
          return pushed;
        },
      });
    },
    pull(cursor, tables, columns) {
      const query = {
        since: cursor,
        limit: PAGE_SIZE,
        tables: tables?.join(','),
        columns: columns?.join(','),
      };
      return api.call({
        path: '/api/v1/sync/pull',
        query,
        ...usual,
        read(answer) {
          const page = readPullPage(answer);
          // More pages behind the same cursor would make the caller fetch this page for ever. On
          // the last page the cursor may stay as it was.
          if (page.hasMore && page.nextCursor === cursor)
            throw new InvalidAnswerError('next_cursor: stands still');
          return page;
        },
      });
    },
    reserveReferences(sequence) {
      const path = '/api/v1/sync/references/reserve';
      return api.call({ method: 'POST', path, body: { sequence }, ...usual, read: readReservation });
    },
    createSnapshot() {
      const path = '/api/v1/sync/snapshot';
      return api.call({ method: 'POST', path, body: { tables: null }, ...usual, read: readSnapshotInfo });
    },
    getSnapshot: (id) =>
      api.call({ path: url`/api/v1/sync/snapshot/${id}`, ...usual, read: readSnapshotInfo }),
    // The response comes back unread, since downloadSnapshot needs its status to tell a resumed
    // file (206) from a whole one, and its body piece by piece. From byte 100 on, the header is
    // `bytes=100-`; at 0 no range is sent.
    downloadSnapshot: (id, from) =>
      api.send({
        path: url`/api/v1/sync/snapshot/${id}/download`,
        ...unhurried,
        headers: from > 0 ? { ...headers, range: `bytes=${from}-` } : headers,
      }),
    resolveIssue(opId, body) {
      const path = url`/api/v1/sync/issues/${opId}/resolve`;
      return api.call({ method: 'POST', path, body, headers, read: readResolution });
    },
    // Looks through the issues of one entity page by page until the operation turns up. Undefined
    // can mean that it is not listed or that its issue has no server row.
    async findIssueServerRow(opId, entity) {
      for (let cursor: string | undefined; ; ) {
        const query = { 'filter[entity]': entity, limit: 100, cursor };
        const path = '/api/v1/sync/issues';
        const { issues, next } = await api.call({ path, query, headers, read: readIssues });
        const found = issues.find((issue) => issue.op_id === opId);
        if (found) return optional(found, 'server_row', 'object') as WireRow | undefined;
        // A cursor that stands still ends the search here instead of failing; without this check
        // the loop would ask for the same page again and again.
        if (!next || next === cursor) return undefined;
        cursor = next;
      }
    },
  };
}

/**
 * The text in `resolution` is demanded but not passed on. A `retry_result` that is absent or null
 * gives undefined; an object must be readable as a push result.
 */
function readResolution(value: unknown): { retryResult: PushResult | undefined } {
  const answer = asObject(value);
  required(answer, 'resolution', 'text');
  const result = answer.retry_result;
  return { retryResult: isJsonObject(result) ? readPushResult(result) : undefined };
}

function readIssues(value: unknown) {
  const page = asObject(value);
  return {
    issues: required(page, 'data', 'list').map(asObject),
    next: optional(page, 'next_cursor', 'text'),
  };
}
