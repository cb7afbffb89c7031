import { type CodeOf, codes } from '#core/data/codes.ts';
import { text } from '#core/l10n/text.ts';

export const staffStatuses = codes({
  active: text('Actif', 'Active', 'نشط'),
  invited: text('Invité', 'Invited', 'مدعو'),
  deactivated: text('Désactivé', 'Disabled', 'معطّل'),
});

export type StaffStatus = CodeOf<typeof staffStatuses>;

/** The roles that every shop starts with. Roles that a shop creates have a name of their own. */
export const staffRoles = codes({
  owner: text('Propriétaire', 'Owner', 'المالك'),
  admin: text('Administrateur', 'Administrator', 'مدير'),
  receptionist: text('Réceptionniste', 'Receptionist', 'موظف استقبال'),
  technician: text('Technicien', 'Technician', 'تقني'),
  cashier: text('Caissier', 'Cashier', 'أمين الصندوق'),
  stock_keeper: text('Magasinier', 'Stock keeper', 'أمين المخزن'),
});
