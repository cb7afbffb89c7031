/*
 * Finds unfinished repairs whose promised time passed within the last 30 days and notifies their
 * technicians. The query does most of the selection: it drops a repair when its technician already
 * has a notification with the same subject, so running this again does not repeat a message.
 * `staffConcernedBy` limits who can be told, and `maySeeRepair` is asked for each repair before
 * `notify` is called.
 */
import { shownReference } from '#core/codes/case-reference.ts';
import { every, sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { DAY } from '#core/time/durations.ts';
import { formatDateTime } from '#core/time/format-date.ts';
import { unfinishedStatuses } from '#features/cases/data/index.ts';
import { asMember } from '../accounts/staff.ts';
import { maySeeRepair } from '../cases/may-see-repair.ts';
import { inShop, type ShopAccess } from '../in-shop.ts';
import { readZone } from '../rules/shop-zone.ts';
import { notifications } from '../store/server-tables.ts';
import { notify, staffConcernedBy } from './notify.ts';
import * as texts from './texts.ts';

/** The server may have been off when a repair became late. Whatever is older, its technician knows. */
const LATEST = 30 * DAY;

/** Notifies technicians about their repairs that have become late, once for each promised time. */
export async function tellOfOverdue(context: ShopAccess, tenantId: string) {
  await inShop(context, tenantId, async (shop) => {
    const { tx, now } = shop;
    const staff = await staffConcernedBy(shop, 'case_overdue');
    const late = await shop.find(
      cases,
      every(
        sql`NOT is_demo AND promised_at BETWEEN ${now - LATEST} AND ${now} AND technician_id IS NOT NULL`,
        sql`status IN ${unfinishedStatuses}`,
        sql`NOT EXISTS (SELECT 1 FROM ${notifications} n WHERE n.user_id = technician_id
              AND n.event = 'case_overdue' AND n.subject = ${cases}.id || ' ' || promised_at)`,
      ),
    );
    const zone = await readZone(shop);
    for (const repair of late) {
      const technician = staff.find(({ user }) => user.id === repair.technicianId);
      // A skipped repair leaves no notification behind, so later runs pick it up again while it is
      // inside the 30 days.
      if (!technician || !(await maySeeRepair(tx, asMember(technician, ''), repair))) continue;
      await notify(shop, [technician], {
        event: 'case_overdue',
        subject: `${repair.id} ${repair.promisedAt}`,
        title: texts.overdue,
        body: texts.promisedFor,
        values: {
          reference: shownReference(repair.reference, repair.currentCycle),
          date: formatDateTime(repair.promisedAt!, 'fr', zone, { bare: true }),
        },
        link: { type: 'case', id: repair.id },
      });
    }
  });
}
