import { newId } from '#core/data/new-id.ts';
import type { Writer } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { insert } from '#core/db/write.ts';
import { languageCodeOf, type Text, type TextValues, textIn } from '#core/l10n/text.ts';
import { may } from '../accounts/member.ts';
import { asMember, mayWork, type StaffMember, staffWhere } from '../accounts/staff.ts';
import { notificationChoices, notifications } from '../store/server-tables.ts';
import { type NoticedEvent, noticeOf } from './staff-notices.ts';

export interface Notice {
  readonly event: NoticedEvent;
  /** Identifies the news, so that nobody is told about the same thing twice. */
  readonly subject: string;
  readonly title: Text;
  readonly body?: Text;
  readonly values?: TextValues;
  /** The page that the notification opens. Undefined if there is none. */
  readonly link?: { readonly type: string; readonly id?: string; readonly case_id?: string };
}

interface Place {
  readonly tx: Writer;
  readonly tenantId: string;
  readonly now: number;
}

/** The members whose rights make an event their business. */
export async function staffConcernedBy({ tx, tenantId, now }: Place, event: NoticedEvent) {
  const { needs } = noticeOf(event);
  const staff = await staffWhere(tx, sql`user.tenant_id = ${tenantId}`);
  return staff.filter((one) => mayWork(one, now) && (!needs || may(asMember(one, ''), needs)));
}

/** Notifies members in their own language, unless they have turned this kind of notification off. */
export async function notify({ tx, now }: Place, to: readonly StaffMember[], notice: Notice): Promise<void> {
  const { event, subject, title, body, values, link } = notice;
  for (const { user } of to) {
    if (!(await wantsToKnow(tx, user.id, event))) continue;
    const t = textIn(languageCodeOf(user.locale));
    const row = insert(notifications, {
      event,
      subject,
      userId: user.id,
      id: newId(now),
      createdAt: now,
      title: t(title, values),
      body: body ? t(body, values).trim() : '',
      link: JSON.stringify(link ?? null),
    });
    await tx.run(sql`${row} ON CONFLICT DO NOTHING`);
  }
}

async function wantsToKnow(tx: Writer, userId: string, event: NoticedEvent): Promise<boolean> {
  const { isRequired, isOnRequest = false } = noticeOf(event);
  if (isRequired) return true;
  const choice = await tx.first(
    sql`SELECT * FROM ${notificationChoices}
        WHERE user_id = ${userId} AND event = ${event} AND channel = 'in_app'`,
    notificationChoices,
  );
  return choice?.isOn ?? !isOnRequest;
}
