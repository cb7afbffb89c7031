/*
 * Finds the wording for a message: the shop's own template if there is a usable one, otherwise the
 * default. Both come back in the same form.
 */
import type { MessageEvent } from '#core/codes/contacts.ts';
import { liveRowsOf } from '#core/db/conditions.ts';
import type { Reader } from '#core/db/database.ts';
import { sql } from '#core/db/sql.ts';
import { pick } from '#core/db/table.ts';
import { messageTemplates } from '#core/db/tables/message-templates.ts';
import type { Language } from '#core/l10n/text.ts';
import type { MessageChannel } from '../message-settings.ts';
import { defaultTemplate } from './default-templates.ts';

export interface TemplateWanted {
  readonly tenantId: string;
  readonly event: MessageEvent;
  readonly language: Language;
  readonly channel: MessageChannel;
  /** The message names several repairs. */
  readonly isAboutSeveral?: boolean;
}

export interface MessageTemplate {
  readonly body: string;
  /** Null for a default template. */
  readonly id: string | null;
}

export async function findTemplate(read: Reader, wanted: TemplateWanted): Promise<MessageTemplate> {
  const { tenantId, event, language, channel, isAboutSeveral } = wanted;
  // If several rows match, the latest change wins, and the id settles a tie so that the choice is
  // stable. A blank body is passed over like a missing one.
  const own = await read.first(
    sql`SELECT id, body FROM ${messageTemplates}
        WHERE ${liveRowsOf(tenantId)} AND event = ${event} AND locale = ${language} AND channel = ${channel}
          AND event <> 'custom' AND trim(body) <> ''
        ORDER BY updated_at DESC, id LIMIT 1`,
    pick(messageTemplates, 'id', 'body'),
  );
  // `isAboutSeveral` only reaches the default: a shop's own reminder keeps its wording for several
  // repairs too.
  return own ?? { id: null, body: defaultTemplate(event, language, channel, { isAboutSeveral }) };
}
