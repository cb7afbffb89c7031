import { type Permission, permissions } from '#core/auth/permissions.ts';
import { type Text, text } from '#core/l10n/text.ts';

interface DefaultRole {
  readonly label: Text;
  readonly permissions: readonly Permission[];
  /** In percent; nothing is no limit. */
  readonly maxDiscount?: number;
}

/** The roles that every new shop begins with. */
export const defaultRoles = {
  owner: { label: text('Propriétaire', 'Owner', 'المالك'), permissions },
  admin: { label: text('Administrateur', 'Administrator', 'مدير'), permissions },
  receptionist: {
    label: text('Réceptionniste', 'Receptionist', 'موظف استقبال'),
    permissions: [
      'cases.create',
      'cases.edit',
      'cases.change_status',
      'cases.set_price',
      'cases.view_all',
      'cases.cancel',
      'customers.view',
      'customers.manage',
      'parts.view',
      'payments.view',
      'payments.create',
      'sales.create',
      'discounts.apply',
      'quotes.view',
      'quotes.manage',
      'used_devices.manage',
    ],
    maxDiscount: 10,
  },
  technician: {
    label: text('Technicien', 'Technician', 'تقني'),
    permissions: [
      'cases.edit',
      'cases.change_status',
      'cases.view_all',
      'cases.view_assigned',
      'cases.view_secrets',
      'customers.view',
      'parts.view',
      'quotes.view',
    ],
    maxDiscount: 0,
  },
  cashier: {
    label: text('Caissier', 'Cashier', 'أمين الصندوق'),
    permissions: [
      'cases.view_all',
      'customers.view',
      'parts.view',
      'payments.view',
      'payments.create',
      'payments.refund',
      'cash.manage',
      'expenses.manage',
      'sales.create',
      'discounts.apply',
      'quotes.view',
    ],
    maxDiscount: 5,
  },
  stock_keeper: {
    label: text('Magasinier', 'Stock keeper', 'أمين المخزن'),
    permissions: ['cases.view_all', 'parts.view', 'parts.manage', 'parts.view_buy_price', 'stock.adjust'],
    maxDiscount: 0,
  },
} satisfies Readonly<Record<string, DefaultRole>>;

export type DefaultRoleName = keyof typeof defaultRoles;
