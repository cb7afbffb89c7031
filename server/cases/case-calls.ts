/*
 * Answers two questions about one repair: what happened to it, and which members of staff may see
 * it. Both calls go through `repairSeenBy` first, whose 404 ends the call before anything else
 * about the repair is read.
 */
import { Hono } from 'hono';
import { sql } from '#core/db/sql.ts';
import { staffWhere } from '../accounts/staff.ts';
import type { MemberCall, ServerContext } from '../context.ts';
import { readTimeline } from './case-timeline.ts';
import { repairSeenBy, thoseWhoSee } from './may-see-repair.ts';

const PAGE = 25;
const LONGEST_PAGE = 100;

/** What the app asks about a repair that is not in its synchronised rows. */
export function caseCalls({ database }: ServerContext): Hono<MemberCall> {
  return new Hono<MemberCall>()
    .get('/cases/:id/timeline', async (c) => {
      const member = c.get('member');
      const { id: caseId } = await repairSeenBy(database, member, c.req.param('id'));
      // A missing, zero or non-numeric limit becomes NaN or 0 and falls back to 25; -3 gives 1 and
      // 500 gives 100.
      const limit = Math.min(Math.max(Math.trunc(Number(c.req.query('limit'))) || PAGE, 1), LONGEST_PAGE);
      const query = { caseId, kinds: c.req.queries('types[]') ?? [], cursor: c.req.query('cursor'), limit };
      return c.json(await readTimeline(database, member, query));
    })
    .get('/cases/:id/readers', async (c) => {
      const member = c.get('member');
      const repair = await repairSeenBy(database, member, c.req.param('id'));
      // Starts from the staff of the member's own tenant, which `thoseWhoSee` then narrows down.
      const staff = await staffWhere(database, sql`user.tenant_id = ${member.tenantId}`);
      const seeing = await thoseWhoSee(database, repair, staff);
      return c.json({ data: seeing.map(({ user }) => user.id) });
    });
}
