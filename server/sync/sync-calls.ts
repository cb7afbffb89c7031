/*
 * Answers the sync requests of a signed-in device: it pushes operations, pulls pages of rows and
 * reserves ranges for a sequence, with the snapshot, upload and issue routes mounted beside these.
 * The handlers take the member from the request's context, so it has to be set before these routes
 * run. Push and pull both record when the device last synced, and the next push reads that time to
 * bring the times of its operations into server time.
 */
import { Hono } from 'hono';
import { asObject, optional, required } from '#core/data/json-fields.ts';
import { sql } from '#core/db/sql.ts';
import { upsert } from '#core/db/write.ts';
import { type Member, ownDeviceIdOf } from '../accounts/member.ts';
import type { MemberCall, ServerContext } from '../context.ts';
import { jsonBody } from '../http/json-body.ts';
import { offerOnlineAnswers } from '../quotes/online-answers.ts';
import { deviceVisits } from '../store/server-tables.ts';
import { uploadCalls } from './first-upload/upload-calls.ts';
import { issueCalls } from './issues.ts';
import type { PushOperation } from './operation.ts';
import { pullPage } from './pull.ts';
import { pushOperations } from './push.ts';
import { noteUsage, reserveRange } from './reference-ranges.ts';
import { noteRightsOn } from './rights/held-rights.ts';
import { inServerTime } from './server-time.ts';
import { snapshotCalls } from './snapshot-calls.ts';

const MOST_ROWS = 1000;

/** Lets devices send their changes, fetch those of others, and reserve document numbers. */
export function syncCalls(context: ServerContext): Hono<MemberCall> {
  const { database, now } = context;
  return new Hono<MemberCall>()
    .use('/sync/*', async (c, next) => {
      await noteRightsOn(database, c.get('member').deviceId, now());
      await next();
    })
    .post('/sync/push', async (c) => {
      const member = c.get('member');
      const body = await jsonBody(c);
      const sent = required(body, 'operations', 'list').map((value) => operationIn(value, member));
      // Read before the upsert below replaces it: the batch is judged against the previous sync,
      // not this one. On a device's first visit there is no row, and `since` stays undefined.
      const visit = await database.first(
        sql`SELECT * FROM ${deviceVisits} WHERE device_id = ${member.deviceId}`,
        deviceVisits,
      );
      const clientTime = optional(body, 'client_time', 'text');
      // A missing value, 1 or the text "true" all count as not confirmed.
      const isConfirmed = body.clock_confirmed === true;
      const since = visit?.syncedAt ?? undefined;
      const batch = inServerTime(sent, { clientTime, isConfirmed, since, now: now() });
      const results = await pushOperations(context, member, batch);
      await offerOnlineAnswers(context, member, { batch, results, origin: new URL(c.req.url).origin });
      await noteUsage(database, member, optional(body, 'reservations', 'list') ?? []);
      // Comes last, so that a push that throws further up leaves the old time in place for the
      // next attempt.
      await database.run(upsert(deviceVisits, { deviceId: member.deviceId, syncedAt: now() }));
      return c.json({ results, server_time: new Date(now()).toISOString() });
    })
    .get('/sync/pull', async (c) => {
      const member = c.get('member');
      // Missing, unreadable and zero limits all become 1000 here. The clamp below then turns 2.7
      // into 2, -5 into 1 and 5000 into 1000.
      const limit = Number(c.req.query('limit')) || MOST_ROWS;
      const page = await pullPage(database, member, {
        since: c.req.query('since'),
        limit: Math.min(Math.max(Math.trunc(limit), 1), MOST_ROWS),
        tables: c.req.query('tables')?.split(','),
        columns: c.req.query('columns')?.split(','),
      });
      await database.run(upsert(deviceVisits, { deviceId: member.deviceId, syncedAt: now() }));
      return c.json({ ...page, server_time: new Date(now()).toISOString() });
    })
    .post('/sync/references/reserve', async (c) => {
      const sequence = required(await jsonBody(c), 'sequence', 'text');
      return c.json(await database.transaction((tx) => reserveRange(tx, c.get('member'), sequence, now())));
    })
    .route('/', snapshotCalls(context))
    .route('/', uploadCalls(context))
    .route('/', issueCalls(context));
}

/**
 * Throws away nothing that was sent, but the order of the spread matters: a sent `group_id` or
 * `meta` replaces the null, while a sent `device_id` is overwritten with the member's own.
 */
function operationIn(value: unknown, member: Member): PushOperation {
  const operation = asObject(value);
  for (const field of ['op_id', 'entity', 'entity_id', 'op', 'client_ts']) required(operation, field, 'text');
  required(operation, 'changes', 'object');
  const device_id = ownDeviceIdOf(member);
  return { group_id: null, meta: null, ...operation, device_id } as unknown as PushOperation;
}
