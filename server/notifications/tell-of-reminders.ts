/*
 * Turns a batch of reminder messages into one notification per member concerned. The repairs
 * behind the reminders are loaded once, then checked against the rights of each member in turn, so
 * two members can get different counts.
 */
import { sql } from '#core/db/sql.ts';
import type { Row } from '#core/db/table.ts';
import { cases } from '#core/db/tables/cases.ts';
import type { messages } from '#core/db/tables/messages.ts';
import { asMember } from '../accounts/staff.ts';
import { maySeeRepair } from '../cases/may-see-repair.ts';
import type { ShopWriter } from '../store/shop-writer.ts';
import { notify, staffConcernedBy } from './notify.ts';
import * as texts from './texts.ts';

/** Tells each member how many customers wait for a reminder from them: of the repairs that they may see. */
export async function tellOfReminders(
  shop: ShopWriter,
  reminders: readonly Row<typeof messages>[],
): Promise<void> {
  if (reminders.length === 0) return;
  // Reminders without a repair drop out here: `?? []` adds nothing to the flattened list.
  const repairs = await shop.find(cases, sql`id IN ${reminders.flatMap(({ caseId }) => caseId ?? [])}`);
  for (const one of await staffConcernedBy(shop, 'uncollected_reminders_due')) {
    // A set, because customers are counted and not repairs: three repairs of the same customer add
    // one.
    const seen = new Set<string>();
    for (const repair of repairs) {
      if (await maySeeRepair(shop.tx, asMember(one, ''), repair)) seen.add(repair.customerId);
    }
    if (seen.size === 0) continue;
    await notify(shop, [one], {
      event: 'uncollected_reminders_due',
      subject: String(shop.now),
      title: texts.remindersDue,
      body: texts.remindersWhere,
      values: { count: seen.size },
      link: { type: 'messages_to_send' },
    });
  }
}
