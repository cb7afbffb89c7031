/*
 * Serves a member's own notifications over HTTP, together with their choice of channels and the
 * push token of their device. Each statement on the notifications table includes `ownedBy`, which
 * confines it to the member's rows that are not dismissed. Reading and dismissing only stamp a
 * time, so the rows stay. Choices live in a table of their own and are laid over the defaults of
 * each event when preferences are returned.
 */
import { Hono } from 'hono';
import { staffEvents } from '#core/codes/staff-events.ts';
import { readJson } from '#core/data/json.ts';
import { required } from '#core/data/json-fields.ts';
import { isoText, objectOf } from '#core/data/json-values.ts';
import { countRows } from '#core/db/read-rows.ts';
import { type Sql, sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { update, upsert } from '#core/db/write.ts';
import { type Member, may } from '../accounts/member.ts';
import type { MemberCall, ServerContext } from '../context.ts';
import { jsonBody } from '../http/json-body.ts';
import { Refusal } from '../http/refusal.ts';
import { notificationChoices, notifications, pushTokens } from '../store/server-tables.ts';
import { type NoticedEvent, noticedEvents, noticeOf } from './staff-notices.ts';

const PAGE = 30;

/** A member's notifications, and which ones they want to get. */
export function notificationCalls({ database, now }: ServerContext): Hono<MemberCall> {
  const countUnread = ({ userId }: Member) =>
    countRows(database, sql`${notifications} WHERE ${ownedBy(userId)} AND read_at IS NULL`);
  // Both callers add `read_at IS NULL`, so a notification that was read before keeps its first
  // time of reading.
  const markRead = (which: Sql) => database.run(update(notifications, { readAt: now() }, which));

  return new Hono<MemberCall>()
    .get('/notifications', async (c) => {
      const { userId } = c.get('member');
      const unread = c.req.query('filter[unread]') === '1' ? sql`read_at IS NULL` : sql`1`;
      const cursor = c.req.query('cursor');
      // Asks for 31 rows to show 30: the extra one only proves that another page follows. The
      // cursor is the id of the last row shown, and the next page starts strictly below it, so it
      // does not repeat that row.
      const rows = await database.all(
        sql`SELECT * FROM ${notifications} WHERE ${ownedBy(userId)} AND ${unread}
              AND ${cursor ? sql`id < ${cursor}` : sql`1`}
            ORDER BY id DESC LIMIT ${PAGE + 1}`,
        notifications,
      );
      const page = rows.slice(0, PAGE);
      return c.json({
        data: page.map(described),
        next_cursor: rows.length > PAGE ? page.at(-1)!.id : null,
        unread_count: await countUnread(c.get('member')),
      });
    })
    .get('/notifications/unread-count', async (c) => c.json({ count: await countUnread(c.get('member')) }))
    .post('/notifications/read-all', async (c) => {
      await markRead(sql`${ownedBy(c.get('member').userId)} AND read_at IS NULL`);
      return c.body(null, 204);
    })
    .post('/notifications/:id/read', async (c) => {
      await markRead(
        sql`${ownedBy(c.get('member').userId)} AND id = ${c.req.param('id')} AND read_at IS NULL`,
      );
      // An unknown id, or one of another member, matches no row and gets the same answer.
      return c.body(null, 204);
    })
    .get('/notifications/preferences', async (c) => c.json({ data: await preferencesOf(c.get('member')) }))
    .patch('/notifications/preferences', async (c) => {
      const member = c.get('member');
      const wanted = required(await jsonBody(c), 'preferences', 'object');
      // The whole request is checked before anything is written: one refused entry throws here,
      // and none of the others is stored.
      const choices = Object.entries(wanted).flatMap(([event, channels]) =>
        Object.entries(objectOf(channels)).map(([channel, isOn]) => {
          const isKnown =
            noticedEvents.includes(event as NoticedEvent) && ['in_app', 'push'].includes(channel);
          // Whatever is not exactly `true` counts as off, which a required event does not allow.
          // `isKnown` comes before `noticeOf`, so that is asked only about events it knows.
          const isRefused = isOn !== true && isKnown && noticeOf(event as NoticedEvent).isRequired;
          if (!isKnown || isRefused) throw new Refusal(422, 'validation_failed', { detail: event });
          return upsert(notificationChoices, { userId: member.userId, event, channel, isOn: isOn === true });
        }),
      );
      await database.transaction((tx) => tx.batch(choices));
      return c.json({ data: await preferencesOf(member) });
    })
    .delete('/notifications/:id', async (c) => {
      const which = sql`${ownedBy(c.get('member').userId)} AND id = ${c.req.param('id')}`;
      // `ownedBy` leaves out dismissed rows, so from now on this one is missing from the list and
      // from the unread count.
      await database.run(update(notifications, { dismissedAt: now() }, which));
      return c.body(null, 204);
    })
    .put('/devices/:id/push-token', async (c) => {
      const { userId, deviceId } = c.get('member');
      // A member can set the token only of the device that they are calling from.
      if (c.req.param('id') !== deviceId) throw new Refusal(403, 'forbidden');
      const token = required(await jsonBody(c), 'push_token', 'text');
      await database.run(upsert(pushTokens, { userId, deviceId, token }));
      return c.body(null, 204);
    });

  async function preferencesOf(member: Member) {
    const chosen = await database.all(
      sql`SELECT * FROM ${notificationChoices} WHERE user_id = ${member.userId}`,
      notificationChoices,
    );
    // An event that needs a right the member lacks is left out of the answer; one that needs none
    // is included.
    const concerning = noticedEvents.filter((event) => {
      const { needs } = noticeOf(event);
      return !needs || may(member, needs);
    });
    return Object.fromEntries(
      concerning.map((event) => {
        // A stored choice wins, also when it is `false`, as `??` falls back only where there is
        // none. By default, an event shows in the app unless it is on request, and is pushed if
        // its notice says so.
        const { isPushed, isRequired = false, isOnRequest = false } = noticeOf(event);
        const stateOf = (channel: string, usual: boolean) => ({
          enabled: chosen.find((one) => one.event === event && one.channel === channel)?.isOn ?? usual,
          locked: isRequired,
        });
        return [event, { in_app: stateOf('in_app', !isOnRequest), push: stateOf('push', isPushed) }];
      }),
    );
  }
}

function ownedBy(userId: string): Sql {
  return sql`user_id = ${userId} AND dismissed_at IS NULL`;
}

/**
 * A row without an event is given the first staff event as its category.
 */
function described({ id, event, title, body, link, readAt, createdAt }: Row<typeof notifications>) {
  return {
    id,
    title,
    body,
    category: event ?? staffEvents.all[0],
    link: readJson(link) ?? null,
    read_at: isoText(readAt),
    created_at: new Date(createdAt).toISOString(),
  };
}
