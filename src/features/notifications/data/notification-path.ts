import { url } from '#core/api/url.ts';
import { isValidId } from '#core/data/new-id.ts';
import type { NotificationLink } from './notification.ts';

/**
 * The page that a notification is about; nothing where there is none. What stands in it comes from outside: only an id
 * becomes a part of a path.
 */
export function notificationPath(link: NotificationLink | undefined): string | undefined {
  const id = idOrNothing(link?.id);
  const caseId = idOrNothing(link?.caseId);
  switch (link?.type) {
    case 'case':
      return id && url`/cases/${id}`;
    case 'case_note':
      return caseId && url`/cases/${caseId}`;
    case 'payment':
      return '/payments';
    case 'part':
      return id && url`/parts/${id}`;
    case 'reorder_list':
      return '/parts';
    case 'sync_conflict':
      return '/sync/issues';
    case 'support_ticket':
      return id && url`/support/${id}`;
    case 'export':
      return '/settings/import-export';
    default:
      return undefined;
  }
}

function idOrNothing(id: string | undefined): string | undefined {
  return id && isValidId(id) ? id : undefined;
}
