/*
 * Translates the type of a notification's link into a path of the app, using the paths that the
 * other features export. Types about a single record need a valid id and give undefined without
 * one, while types about a whole list or a settings page ignore the ids. An unlisted type gives
 * undefined too, so callers must cope with a notification that leads nowhere.
 */
import { isValidId } from '#core/data/new-id.ts';
import { casePath } from '#features/cases/index.ts';
import { messagesToSendPath } from '#features/messages/index.ts';
import { partPath, partsPath } from '#features/parts/index.ts';
import { paymentsPath } from '#features/payments/index.ts';
import { quotePath } from '#features/quotes/index.ts';
import { salePath } from '#features/sales/index.ts';
import { importExportPath, importWizardPath } from '#features/settings/index.ts';
import { ticketPath } from '#features/support/index.ts';
import { syncIssuesPath } from '#features/sync/index.ts';
import type { NotificationLink } from './data/notification.ts';

/**
 * The page that a notification is about. Undefined if there is none. The link comes from outside, so only valid ids are
 * put into a path.
 */
export function notificationPath(link: NotificationLink | undefined): string | undefined {
  const id = idOrNothing(link?.id);
  const caseId = idOrNothing(link?.caseId);
  switch (link?.type) {
    case 'case':
      return id && casePath(id);
    case 'case_note':
      // Leads to the case that the note belongs to; the link's own `id` is not used.
      return caseId && casePath(caseId);
    case 'payment':
      return paymentsPath;
    case 'part':
      return id && partPath(id);
    case 'sale':
      return id && salePath(id);
    case 'quote':
      return id && quotePath(id);
    case 'reorder_list':
      return partsPath;
    case 'messages_to_send':
      return messagesToSendPath;
    case 'sync_conflict':
      return syncIssuesPath;
    case 'support_ticket':
      return id && ticketPath(id);
    case 'export':
      return importExportPath;
    case 'import':
      return importWizardPath;
    default:
      return undefined;
  }
}

function idOrNothing(id: string | undefined): string | undefined {
  // Gives a valid id or undefined, nothing else. That is why `id && …` in the switch results in
  // either a path or undefined.
  return id && isValidId(id) ? id : undefined;
}
