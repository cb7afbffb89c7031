import { Hono } from 'hono';
import { optional, required } from '#core/data/json-fields.ts';
import type { Reader } from '#core/db/database.ts';
import { every, sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { update } from '#core/db/write.ts';
import { maySettle, readRecord } from '#core/sync/rights/may-settle.ts';
import type { WireRow } from '#core/sync/wire.ts';
import type { Member } from '../accounts/member.ts';
import { viewerOf } from '../accounts/viewer-of.ts';
import type { MemberCall, ServerContext } from '../context.ts';
import { jsonBody } from '../http/json-body.ts';
import { invalid, Refusal } from '../http/refusal.ts';
import { operations } from '../store/server-tables.ts';
import type { PushOperation } from './operation.ts';
import { pushOperations } from './push.ts';
import { noteRights } from './rights/held-rights.ts';
import { writersOf } from './rights/refuse-forbidden.ts';
import { visibleRow } from './visible-rows.ts';

const MOST_ISSUES = 100;

/** All operations of the same action, including this one. */
function actionOf(
  read: Reader,
  tenantId: string,
  { op_id: opId, group_id: groupId }: PushOperation,
): Promise<Row<typeof operations>[]> {
  const isOfIt =
    groupId === null ? sql`op_id = ${opId}` : sql`json_extract(operation, '$.group_id') = ${groupId}`;
  const action = sql`SELECT * FROM ${operations} WHERE tenant_id = ${tenantId} AND ${isOfIt} ORDER BY op_id`;
  return read.all(action, operations);
}

/**
 * Whether a member may settle a refused action. Uses the same rules as the app, and the rights that their device last
 * knew of.
 */
async function isTheirs(
  { database, now }: ServerContext,
  sender: Member,
  refused: PushOperation,
  action: readonly Row<typeof operations>[],
): Promise<boolean> {
  if (sender.isOwner || refused.user_id === sender.userId) return true;
  const member = { ...sender, ...(await noteRights(database, sender, now())) };
  const changes = action.map(async (known) => {
    const operation = JSON.parse(known.operation) as PushOperation;
    return { ...operation, stored: await readRecord(database, operation.entity, operation.entity_id) };
  });
  const settler = { viewer: viewerOf(member), member: writersOf([member]) };
  return maySettle(database, settler, await Promise.all(changes));
}

/** Lists refused operations, and settles them as their members decide. */
export function issueCalls(context: ServerContext): Hono<MemberCall> {
  const { database, now } = context;
  return new Hono<MemberCall>()
    .get('/sync/issues', async (c) => {
      const member = c.get('member');
      const entity = c.req.query('filter[entity]');
      const after = c.req.query('cursor') ?? '';
      const limit = Math.min(Number(c.req.query('limit')) || MOST_ISSUES, MOST_ISSUES);
      const open = every(
        sql`tenant_id = ${member.tenantId} AND status IN ('rejected', 'conflict') AND op_id > ${after}`,
        entity && sql`json_extract(operation, '$.entity') = ${entity}`,
      );
      const found = await database.all(
        sql`SELECT * FROM ${operations} WHERE ${open} ORDER BY op_id LIMIT ${limit + 1}`,
        operations,
      );
      const page = found.slice(0, limit);
      const data = page.map(async ({ opId, operation }) => {
        const { entity, entity_id: id } = JSON.parse(operation) as PushOperation;
        return { op_id: opId, server_row: (await visibleRow(database, member, entity, id)) ?? null };
      });
      return c.json({
        data: await Promise.all(data),
        next_cursor: found.length > limit ? page.at(-1)!.opId : null,
      });
    })
    .post('/sync/issues/:id/resolve', async (c) => {
      const member = c.get('member');
      const body = await jsonBody(c);
      const resolution = required(body, 'resolution', 'text');
      const own = sql`op_id = ${c.req.param('id')} AND tenant_id = ${member.tenantId}`;
      const known = await database.first(sql`SELECT * FROM ${operations} WHERE ${own}`, operations);
      if (!known) throw new Refusal(404, 'not_found');
      const refused = JSON.parse(known.operation) as PushOperation;
      const action = await actionOf(database, member.tenantId, refused);
      if (!(await isTheirs(context, member, refused, action))) throw new Refusal(403, 'forbidden');
      if (resolution === 'keep_server' || resolution === 'discard') {
        const result = JSON.stringify({ op_id: known.opId, status: 'resolved' });
        // Accepted parts of the action stay in the history of their rows.
        await database.run(
          update(operations, { status: 'resolved', result }, sql`${own} AND status <> 'applied'`),
        );
        return c.json({ resolution });
      }
      if (resolution !== 'retry') throw invalid({ resolution: 'unknown' });
      // Retrying one part while others are still refused would carry out only half of the action.
      if (action.some(({ opId, status }) => opId !== known.opId && status !== 'applied')) {
        const row = await visibleRow(database, member, refused.entity, refused.entity_id);
        const refusal = { op_id: known.opId, status: 'rejected', code: 'sync_group_failed' };
        return c.json({ resolution, retry_result: { ...refusal, ...(row && { server_row: row }) } });
      }
      const operation: PushOperation = {
        ...refused,
        changes: required(body, 'changes', 'object') as WireRow,
        // Keeps the version that the device knew, so that what was merged into the row since stays.
        base_version:
          refused.op === 'update' ? refused.base_version : (optional(body, 'base_version', 'number') ?? null),
        meta: (optional(body, 'meta', 'object') as WireRow | undefined) ?? null,
        // The member wants this value now, so it counts as the latest. A row that was added or deleted keeps its original time.
        client_ts: ['create', 'delete'].includes(refused.op)
          ? refused.client_ts
          : new Date(now()).toISOString(),
      };
      // Otherwise the server would only repeat its earlier answer.
      if (known.status !== 'applied') await database.run(sql`DELETE FROM ${operations} WHERE ${own}`);
      const [result] = await pushOperations(context, member, [operation]);
      return c.json({ resolution, retry_result: result });
    });
}
