import { mkdirSync, mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { ApiClient } from '#core/api/api-client.ts';
import { ApiError } from '#core/api/api-error.ts';
import { answerTo } from '#core/api/own-answer.ts';
import { type Permission, permissions } from '#core/auth/permissions.ts';
import { syncSessionProvider, withoutOthersSteps } from '#core/auth/session.ts';
import { localBackupProvider } from '#core/backup/local-backup.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { type Database, openDatabase } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { devices } from '#core/db/tables/devices.ts';
import { outboxOps } from '#core/db/tables/outbox-ops.ts';
import { Container, override } from '#core/providers/index.ts';
import { WRONG_CLOCK_MS } from '#core/sync/clock-change.ts';
import type { IssueAction } from '#core/sync/issues/issue-actions.ts';
import { resolveIssue } from '#core/sync/issues/resolve-issue.ts';
import { claimLocalData } from '#core/sync/local-shop-data.ts';
import { type OutboxOperation, troubledStates } from '#core/sync/outbox.ts';
import type { Writers } from '#core/sync/rights/asked.ts';
import { loadSnapshot } from '#core/sync/snapshot/load-snapshot.ts';
import { createSyncApi, type SyncApi } from '#core/sync/sync-api.ts';
import { SyncClock } from '#core/sync/sync-clock.ts';
import { SyncEngine } from '#core/sync/sync-engine.ts';
import { readPullPage, readPushResult, readReservation, readSnapshotInfo } from '#core/sync/sync-messages.ts';
import { syncEngineProvider } from '#core/sync/sync-providers.ts';
import { createSyncWriter, type SyncWriter } from '#core/sync/sync-writer.ts';
import { clockProvider } from '#core/time/clock.ts';
import { memoryFileStore } from '#platform/file-store.ts';
import { openSqlCipher } from '#platform/node/sqlcipher-engine.ts';
import type { Member } from '../accounts/member.ts';
import { Refusal } from '../http/refusal.ts';
import { inShop, type ShopAccess } from '../in-shop.ts';
import type { Random } from '../sample/random.ts';
import type { PushOperation } from '../sync/operation.ts';
import { pullPage } from '../sync/pull.ts';
import { pushOperations } from '../sync/push.ts';
import { reserveRange } from '../sync/reference-ranges.ts';
import { noteRights } from '../sync/rights/held-rights.ts';
import { inServerTime } from '../sync/server-time.ts';
import { Snapshots, snapshotInfo } from '../sync/snapshots.ts';
import { callServer } from './call-server.ts';

/** The server of a random history, as its devices reach it. */
export type SimulatedServer = ShopAccess;

/** On a bad line, requests and answers can get lost, or arrive twice. */
type Line = 'good' | 'bad';

const backupPassword = 'brise-marine';

/** A device with the app's own sync and its own clock. */
export class SimulatedDevice {
  /** How far its clock is ahead of the server's, in milliseconds. */
  ahead = 0;
  /**
   * Whether its clock never changed while operations waited to be sent. If it did, nobody can tell when they were made.
   */
  isSteady = true;
  /** Called while a message is under way, to the server and back. */
  underWay = () => {};
  /** The branch where its member works. */
  branchId: string | undefined;
  member: Member;
  /** The rights that the app believes its member has. */
  rights: Pick<Member, 'permissions' | 'statusTargets' | 'branchIds'>;
  database!: Database;
  writer!: SyncWriter;
  readonly #server: SimulatedServer;
  readonly #random: Random;
  readonly #folder = mkdtempSync(join(tmpdir(), 'tolvanix-'));
  readonly #files = memoryFileStore();
  readonly #snapshots: Snapshots;
  readonly #call: ApiClient['call'];
  #clock!: SyncClock;
  #code: string | undefined;

  constructor(server: SimulatedServer, member: Member, random: Random) {
    this.member = member;
    this.rights = member;
    this.#server = server;
    this.#random = random;
    this.#snapshots = new Snapshots(server.database);
    this.#call = callServer(server, () => this.member);
    this.#open();
  }

  /** The app's own time: the device's clock, corrected by what the app knows of its error. */
  readonly now = () => this.#ownClock() + this.#clockError;
  readonly #ownClock = () => this.#server.now() + this.ahead;
  #clockError = 0;
  #heardAt: number | undefined;

  async setClock(ahead: number): Promise<void> {
    const waiting = await this.database.first(
      sql`SELECT * FROM ${outboxOps} WHERE state = 'pending'`,
      outboxOps,
    );
    if (waiting) this.isSteady = false;
    this.ahead = ahead;
    await this.lookAtClock();
  }

  /** From now on the server remembers the member's rights on this device. */
  async signIn(): Promise<void> {
    await this.#getCode();
    await noteRights(this.#server.database, this.member, this.#server.now());
    this.rights = this.member;
  }

  /** The server knows each device by a code, which stands in the numbers that it gives out without a range. */
  async #getCode(): Promise<void> {
    const { deviceId: id, userId } = this.member;
    await inShop(this.#server, this.member.tenantId, async (shop) => {
      const known = await shop.find(devices, sql`1`);
      const device = known.find((one) => one.id === id);
      this.#code = device?.deviceCode ?? String(known.length + 1).padStart(2, '0');
      if (device) return;
      await shop.create(devices, { id, userId, name: id, platform: 'windows', deviceCode: this.#code });
    });
  }

  /** Syncs once, while people go on working. On a bad line the sync can break off at any point. */
  async sync(line: Line, meanwhile?: () => Promise<unknown>): Promise<void> {
    const { member, database } = this;
    await claimLocalData(database, member.tenantId);
    const engine = new SyncEngine({
      database,
      api: this.#apiOver(line, meanwhile),
      clock: this.#clock,
      deviceId: async () => member.deviceId,
      appVersion: async () => '1',
      shopId: () => member.tenantId,
      ownsLocalData: async () => true,
      loadSnapshot: (context) => loadSnapshot({ ...context, files: this.#files, show: () => {} }),
      statusChanged: () => {},
    });
    await engine.sync();
    await engine.stop();
    await this.lookAtClock();
    const { lastError } = engine.status;
    if (lastError && (line === 'good' || !(lastError instanceof ApiError))) throw lastError;
  }

  /** As the app does each minute. */
  async lookAtClock(): Promise<void> {
    await this.#clock.noticeChange(this.database);
    this.#clockError = await this.#clock.error(this.database);
  }

  refused(): Promise<OutboxOperation[]> {
    const troubled = sql`SELECT * FROM ${outboxOps} WHERE state IN ${troubledStates} ORDER BY seq`;
    return this.database.all(troubled, outboxOps);
  }

  /** Settles a refused action as its member decides. On a bad line that may fail. Returns whether it is settled. */
  async settle(operation: OutboxOperation, action: IssueAction, line: Line = 'good'): Promise<boolean> {
    let synced = Promise.resolve();
    const context = {
      database: this.database,
      api: this.#apiOver(line),
      clock: this.#clock,
      sync: () => {
        synced = this.sync(line);
        return synced;
      },
    };
    try {
      return await resolveIssue(context, operation, action);
    } catch (error) {
      if (line === 'good' || !(error instanceof ApiError)) throw error;
      return false;
    } finally {
      await synced;
    }
  }

  /** The server's calls beside the sync. */
  api(line: Line): Pick<ApiClient, 'call'> {
    return {
      call: async ({ read, ...request }) =>
        answerTo({ read }, await this.#over(line, () => this.#call(request))),
    };
  }

  /** The rows with refused changes that the member was told about. */
  async refusedRows(): Promise<ReadonlySet<string>> {
    return new Set((await this.refused()).map(({ entityId }) => entityId));
  }

  /** Ends the app and starts it again from its stored data. */
  async restart(): Promise<void> {
    await this.database.close();
    this.#open();
  }

  /** A backup as the app makes it every day. */
  backUp(): Promise<Blob> {
    // After a restore, nobody knows how wrong the clock was when the work in the backup was dated.
    if (Math.abs(this.ahead + this.#clockError) > WRONG_CLOCK_MS) this.isSteady = false;
    return this.#app().read(localBackupProvider).createEncryptedBackup(backupPassword);
  }

  /** Replaces this device by a new one that is restored from the backup, or by itself after it has lost its data. */
  async replace(backup: Blob, isSame = false): Promise<void> {
    // The new device has not got the server's time yet.
    if (this.ahead !== 0) this.isSteady = false;
    await this.database.close();
    rmSync(this.#folder, { recursive: true });
    mkdirSync(this.#folder);
    // No two devices share an id: each makes its own when the app is installed.
    if (!isSame) this.member = { ...this.member, deviceId: `${this.member.deviceId}+${this.#server.now()}` };
    this.#clockError = 0;
    this.#heardAt = undefined;
    this.#open();
    await claimLocalData(this.database, this.member.tenantId);
    await this.#app().read(localBackupProvider).restore(backup, backupPassword);
    // The owner restores the backup, so their rights count for it.
    const everything = {
      ...this.member,
      permissions: new Set(permissions),
      statusTargets: undefined,
      branchIds: [],
    };
    await noteRights(this.#server.database, everything, this.#server.now());
    await this.signIn();
    // The server takes what the same device says of its own values for the truth, so the app asks for them at once.
    if (isSame) await this.sync('good');
  }

  #app(): Container {
    const { tenantId, userId } = this.member;
    return new Container([
      override(appDatabaseProvider, () => this.database),
      override(clockProvider, () => this.now),
      override(syncSessionProvider, () => ({ tenantId, userId, branchId: this.branchId })),
      override(syncEngineProvider, () => ({ instead: (work: () => Promise<void>) => work() }) as SyncEngine),
    ]);
  }

  async close(): Promise<void> {
    await this.database.close();
    rmSync(this.#folder, { recursive: true });
  }

  #open(): void {
    const file = join(this.#folder, 'app.db');
    const engine = openSqlCipher({ file, memorySecurity: false });
    // Waiting for the disk would take most of the time, and no test turns the machine off.
    void engine.execute([{ sql: 'PRAGMA synchronous = OFF' }]);
    // Fails quickly if a call inside a transaction is not made on `tx`, which would wait for itself.
    this.database = openDatabase(engine, { idleLimit: 200 });
    this.#clock = new SyncClock(this.#ownClock, this.#server.now);
    const { tenantId, userId, deviceId } = this.member;
    this.writer = createSyncWriter({
      database: this.database,
      clock: this.#clock,
      session: () => ({ tenantId, userId, branchId: this.branchId }),
      deviceId: async () => deviceId,
      deviceCode: () => this.#code,
      isOfflineSession: () => false,
      author: () => this.#author(),
    });
  }

  #author(): Writers {
    const { permissions, statusTargets } = this.rights;
    const offered = withoutOthersSteps(permissions, statusTargets);
    const { userId, isOwner } = this.member;
    const may = (permission: Permission) => isOwner || offered.has(permission);
    return { userIds: [userId], may, highestDiscount: undefined, statusTargets };
  }

  async #over<T>(line: Line, ask: () => Promise<T>): Promise<T> {
    const answer = () => ask().catch(asTold);
    const lost = () => {
      if (line === 'bad' && this.#random.chance(0.2)) throw new ApiError('network', 'network_error');
    };
    lost();
    if (line === 'bad' && this.#random.chance(0.2)) await answer();
    this.underWay();
    const result = JSON.parse(JSON.stringify(await answer())) as T;
    this.underWay();
    lost();
    return result;
  }

  /** The server's answers to the sync, as this line delivers them. */
  #apiOver(line: Line, meanwhile?: () => Promise<unknown>): SyncApi {
    const server = this.#server;
    const { database, now } = server;
    const member = this.member;
    const random = this.#random;
    const snapshots = this.#snapshots;
    const over = <T>(answer: () => Promise<T>) => this.#over(line, answer);
    const { resolveIssue, findIssueServerRow } = createSyncApi(this.api(line) as ApiClient);
    const serverTime = () => ({ server_time: new Date(now()).toISOString() });
    // Small pages separate rows that belong together.
    const limit = random.pick([7, 100]);
    let isNews = true;
    return {
      push: async ({ operations, client_time: clientTime, clock_confirmed: isConfirmed = false }) => {
        const sent = JSON.parse(JSON.stringify(operations)) as PushOperation[];
        const { results, server_time } = await over(async () => {
          await noteRights(database, member, now());
          const batch = inServerTime(sent, { clientTime, isConfirmed, since: this.#heardAt, now: now() });
          const results = await pushOperations(server, member, batch);
          this.#heardAt = now();
          return { results, ...serverTime() };
        });
        return { results: results.map(readPushResult), serverTime: Date.parse(server_time) };
      },
      pull: async (since, tables) => {
        if (isNews) await meanwhile?.();
        isNews = false;
        const page = async () => {
          this.#heardAt = now();
          await noteRights(database, member, now());
          return pullPage(database, member, { since, limit, tables });
        };
        const answer = await over(async () => ({ ...(await page()), ...serverTime() }));
        this.rights = member;
        return readPullPage(answer);
      },
      reserveReferences: (sequence) =>
        // So few that devices run out of numbers while they have no connection.
        over(() => database.transaction((tx) => reserveRange(tx, member, sequence, now(), 4))).then(
          readReservation,
        ),
      createSnapshot: async () =>
        readSnapshotInfo(await over(async () => snapshotInfo(snapshots.make(member)))),
      getSnapshot: async (id) =>
        readSnapshotInfo(await over(async () => snapshotInfo(snapshots.find(member, id)))),
      async downloadSnapshot(id, from) {
        const file = await snapshots.fileOf(member, id);
        const end =
          line === 'bad' && random.chance(0.5) ? from + random.below(file.length - from) : file.length;
        return new Response(new Uint8Array(file.subarray(from, end)), { status: from > 0 ? 206 : 200 });
      },
      resolveIssue,
      findIssueServerRow,
    };
  }
}

/** A copy of the shop that is gone is the only thing that devices ask for in vain. */
function asTold(error: unknown): never {
  if (error instanceof Refusal && error.status === 404)
    throw new ApiError('notFound', error.code, { status: 404 });
  throw error;
}
