import { type CodeOf, codes } from '#core/data/codes.ts';
import { text } from '#core/l10n/text.ts';

export const staffStatuses = codes({
  active: text('Actif', 'Active', 'نشط'),
  invited: text('Invité', 'Invited', 'مدعو'),
  deactivated: text('Désactivé', 'Disabled', 'معطّل'),
});

export type StaffStatus = CodeOf<typeof staffStatuses>;
