/*
 * Answers the calls about backups, which only an owner may make. A first handler checks this for
 * the list, for a new backup and for the weekly schedule, whose routes are mounted at the end. A
 * new backup is started here but finished in the background.
 */
import { Hono } from 'hono';
import { optional } from '#core/data/json-fields.ts';
import { passwordProblems } from '../accounts/texts.ts';
import type { MemberCall, ServerContext } from '../context.ts';
import { jsonBody } from '../http/json-body.ts';
import { invalid, Refusal } from '../http/refusal.ts';
import { backupScheduleCalls } from './backup-schedule.ts';
import { listExports } from './kept-exports.ts';
import { makeBackup } from './make-backup.ts';

/** Lets the owner download all data of the shop in one file, now or every week. */
export function backupCalls(context: ServerContext): Hono<MemberCall> {
  return new Hono<MemberCall>()
    .on('ALL', ['/backups', '/settings/backup'], async (c, next) => {
      // Hono runs handlers in the order they are added, so this has to stay ahead of the routes,
      // including the mounted ones.
      if (!c.get('member').isOwner) throw new Refusal(403, 'owner_only');
      await next();
    })
    .get('/backups', async (c) => {
      const limit = Number(c.req.query('limit') ?? 10);
      return c.json({ data: await listExports(context, c.get('member'), 'backup', limit) });
    })
    .post('/backups', async (c) => {
      const member = c.get('member');
      const body = await jsonBody(c);
      const password = optional(body, 'password', 'text');
      // No password at all is allowed, but one of seven characters is refused.
      if (password !== undefined && password.length < 8) throw invalid({ password: passwordProblems.short });
      const includePhotos = optional(body, 'include_photos', 'flag') ?? true;
      const { id } = await makeBackup(context, member, { includePhotos, password });
      const backups = await listExports(context, member, 'backup', 10);
      return c.json({ data: backups.find((backup) => backup.id === id) }, 202);
    })
    .route('/', backupScheduleCalls(context));
}
