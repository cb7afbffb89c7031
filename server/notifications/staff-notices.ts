import type { Permission } from '#core/auth/permissions.ts';
import type { StaffEvent } from '#core/codes/staff-events.ts';

interface StaffNotice {
  /** The right that makes the event a member's business. Without it, everybody is notified. */
  readonly needs?: Permission;
  /** Whether devices show it as a push notification by default. */
  readonly isPushed: boolean;
  /** Members cannot turn it off. */
  readonly isRequired?: boolean;
  /** Members only get it if they turn it on. */
  readonly isOnRequest?: boolean;
}

/** All events that the staff are notified about, in the order of the settings page. */
const staffNotices = {
  case_assigned: { isPushed: true },
  mention: { isPushed: true },
  case_overdue: { isPushed: false },
  uncollected_reminders_due: { needs: 'cases.change_status', isPushed: false },
  // Dozens a day, and nothing to do about them: they would hide the rest.
  payment_received: { needs: 'reports.financial', isPushed: false, isOnRequest: true },
  quote_decided_online: { needs: 'quotes.manage', isPushed: true },
  low_stock: { needs: 'parts.manage', isPushed: false },
  low_stock_digest: { needs: 'parts.manage', isPushed: false, isOnRequest: true },
  sync_conflict: { isPushed: true },
  import_finished: { needs: 'data.import', isPushed: true },
  export_ready: { needs: 'data.export', isPushed: true },
  backup_ready: { needs: 'data.export', isPushed: true },
  backup_failed: { needs: 'data.export', isPushed: true },
  support_replied: { isPushed: true },
  sms_quota_reached: { needs: 'settings.manage', isPushed: true },
  security_alert: { isPushed: true, isRequired: true },
} as const satisfies Partial<Record<StaffEvent, StaffNotice>>;

export type NoticedEvent = keyof typeof staffNotices;

export const noticedEvents = Object.keys(staffNotices) as NoticedEvent[];

export function noticeOf(event: NoticedEvent): StaffNotice {
  return staffNotices[event];
}
