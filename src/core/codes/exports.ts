import { codes } from '#core/data/codes.ts';
import { text } from '#core/l10n/text.ts';

/** How far the server is with a file that it makes. */
export const exportStatuses = codes({
  pending: text('En attente', 'Waiting', 'قيد الانتظار'),
  running: text('En cours', 'Running', 'قيد التنفيذ'),
  completed: text('Prêt', 'Ready', 'جاهز'),
  failed: text('Échec', 'Failed', 'فشل'),
});
