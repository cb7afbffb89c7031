import { ApiError } from '#core/api/api-error.ts';
import type { Database } from '#core/db/database.ts';
import { testDatabase } from '#core/db/test-database.ts';
import { recoverInFlight } from '#core/sync/outbox.ts';
import { type PullContext, pull } from '#core/sync/pull/pull.ts';
import { repullTables } from '#core/sync/pull/repull.ts';
import { push } from '#core/sync/push/push.ts';
import { loadSnapshot } from '#core/sync/snapshot/load-snapshot.ts';
import { readPullPage, readPushResult, readSnapshotInfo, type SyncApi } from '#core/sync/sync-api.ts';
import { SyncClock } from '#core/sync/sync-clock.ts';
import { createSyncWriter, type SyncWriter } from '#core/sync/sync-writer.ts';
import { memoryFileStore } from '#platform/file-store.ts';
import type { Member } from '../accounts/member.ts';
import type { Random } from '../sample/random.ts';
import type { PushOperation } from '../sync/operation.ts';
import { pullPage } from '../sync/pull.ts';
import { pushOperations, type ShopRules } from '../sync/push.ts';
import { Snapshots, snapshotInfo } from '../sync/snapshots.ts';

/** A shop's server as the devices of a history reach it. */
export interface SimulatedServer {
  readonly database: Database;
  readonly rules: ShopRules;
  readonly now: () => number;
}

export interface SimulatedDevice {
  readonly member: Member;
  readonly database: Database;
  readonly writer: SyncWriter;
  /** One pass of the sync, during which people go on working; on a bad line it may end anywhere. */
  sync(line: 'good' | 'bad', meanwhile?: () => Promise<unknown>): Promise<void>;
  /** What the next start of the app does first. */
  restart(): Promise<void>;
}

export function simulatedDevice(server: SimulatedServer, member: Member, random: Random): SimulatedDevice {
  const database = testDatabase();
  const files = memoryFileStore();
  const snapshots = new Snapshots(server.database);
  const clock = new SyncClock(server.now);
  const writer = createSyncWriter({
    database,
    clock,
    session: () => ({ tenantId: member.tenantId, userId: member.userId, branchId: undefined }),
    deviceId: async () => member.deviceId,
    isOfflineSession: () => false,
  });

  return {
    member,
    database,
    writer,
    async sync(line, meanwhile) {
      const api = apiOver({ ...server, snapshots }, member, random, line);
      const context = {
        database,
        api,
        clock,
        deviceId: async () => member.deviceId,
        appVersion: async () => '1',
        loadSnapshot: (context: PullContext) => loadSnapshot({ ...context, files, show: () => {} }),
      };
      try {
        await push(context);
        await meanwhile?.();
        await pull(context);
        await repullTables({ database, api, now: server.now });
      } catch (error) {
        if (!(error instanceof ApiError) || line === 'good') throw error;
      }
    },
    async restart() {
      await recoverInFlight(database);
    },
  };
}

/** The server's answers as they arrive: on a bad line a request or its answer can be lost, or a request come twice. */
function apiOver(
  server: SimulatedServer & { snapshots: Snapshots },
  member: Member,
  random: Random,
  line: 'good' | 'bad',
): SyncApi {
  async function over<T>(answer: () => Promise<T>): Promise<T> {
    const lost = () => {
      if (line === 'bad' && random.chance(0.2)) throw new ApiError('network', 'network_error');
    };
    lost();
    if (line === 'bad' && random.chance(0.2)) await answer();
    const result = JSON.parse(JSON.stringify(await answer())) as T;
    lost();
    return result;
  }
  const absent = () => Promise.reject(new Error('not part of a history'));
  return {
    push: async ({ operations }) => {
      const batch = JSON.parse(JSON.stringify(operations)) as PushOperation[];
      const results = await over(() =>
        pushOperations(server.database, member, batch, server.rules, server.now),
      );
      return { results: results.map(readPushResult) };
    },
    pull: async (since, tables) =>
      readPullPage(await over(() => pullPage(server.database, member, { since, limit: 7, tables }))),
    reserveReferences: absent,
    createSnapshot: async () =>
      readSnapshotInfo(await over(async () => snapshotInfo(await server.snapshots.make(member)))),
    getSnapshot: async (id) =>
      readSnapshotInfo(await over(async () => snapshotInfo(server.snapshots.find(member, id)))),
    async downloadSnapshot(id, from) {
      const { file } = server.snapshots.find(member, id);
      const end =
        line === 'bad' && random.chance(0.5) ? from + random.below(file.length - from) : file.length;
      return new Response(new Uint8Array(file.subarray(from, end)), { status: from > 0 ? 206 : 200 });
    },
    resolveIssue: absent,
    findIssueServerRow: absent,
  };
}
