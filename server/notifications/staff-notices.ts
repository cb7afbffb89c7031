import type { Permission } from '#core/auth/permissions.ts';
import type { StaffEvent } from '#core/codes/staff-events.ts';

interface StaffNotice {
  /** Whom it concerns; everybody without it. */
  readonly needs?: Permission;
  /** Shown by the device itself unless the member says otherwise. */
  readonly isPushed: boolean;
  /** Nobody can go without it. */
  readonly isRequired?: boolean;
  /** Only who asks for it is told. */
  readonly isOnRequest?: boolean;
}

/** What this server tells the staff of, in the order in which they choose. */
const staffNotices = {
  case_assigned: { isPushed: true },
  mention: { isPushed: true },
  case_overdue: { isPushed: false },
  uncollected_reminders_due: { needs: 'cases.change_status', isPushed: false },
  payment_received: { needs: 'reports.financial', isPushed: false },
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
