/*
 * Holds the roles that a new shop begins with, and turns an entry into the rights that are stored
 * for it. `foundShop` writes one role row per entry, with the key as the role's name and the
 * result of `usualRights` as its rights. `DefaultRoleName` is derived from the same keys, so a new
 * entry both widens that type and gives shops founded afterwards one more role.
 */
import { type Permission, permissions } from '#core/auth/permissions.ts';
import { type Text, text } from '#core/l10n/text.ts';
import type { RoleRights } from '../roles/role-rights.ts';

interface DefaultRole {
  readonly label: Text;
  /** Explains the role to whoever assigns it. */
  readonly description: Text;
  /**
   * The owner and the administrator get the whole imported list, so a permission added there
   * reaches both. The other roles name theirs one by one, and go without a new permission until it
   * is added to them.
   */
  readonly permissions: readonly Permission[];
  /** In percent. Undefined means no limit. */
  readonly maxDiscount?: number;
}

/** The roles that every new shop begins with. */
export const defaultRoles = {
  owner: {
    label: text('Propriétaire', 'Owner', 'المالك'),
    description: text(
      "Voit tout et peut tout faire, y compris fermer l'atelier.",
      'Sees and does everything, closing the shop included.',
      'يرى كل شيء ويفعل كل شيء، بما في ذلك إغلاق الورشة.',
    ),
    permissions,
  },
  admin: {
    label: text('Administrateur', 'Administrator', 'مدير'),
    description: text(
      "Gère l'atelier au quotidien, avec tous les droits.",
      'Runs the shop day to day, with every permission.',
      'يدير الورشة يوميًا بكل الصلاحيات.',
    ),
    permissions,
  },
  receptionist: {
    label: text('Réceptionniste', 'Receptionist', 'موظف استقبال'),
    description: text(
      'Accueille les clients, prend les appareils et encaisse.',
      'Welcomes customers, takes devices in and collects payments.',
      'يستقبل الزبائن ويستلم الأجهزة ويحصّل الدفعات.',
    ),
    permissions: [
      'cases.create',
      'cases.edit',
      'cases.change_status',
      'cases.set_price',
      'cases.view_all',
      'cases.cancel',
      'cases.reopen',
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
    description: text(
      'Diagnostique et répare, sans toucher à la caisse.',
      'Diagnoses and repairs, away from the till.',
      'يشخّص ويصلح الأجهزة دون الوصول إلى الصندوق.',
    ),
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
    description: text(
      'Encaisse, vend et tient la caisse.',
      'Collects payments, sells and keeps the till.',
      'يحصّل الدفعات ويبيع ويمسك الصندوق.',
    ),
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
    description: text(
      'Tient le catalogue des pièces et le stock.',
      'Keeps the parts catalogue and the stock.',
      'يدير كتالوج القطع والمخزون.',
    ),
    permissions: ['cases.view_all', 'parts.view', 'parts.manage', 'parts.view_buy_price', 'stock.adjust'],
    maxDiscount: 0,
  },
} satisfies Readonly<Record<string, DefaultRole>>;

/**
 * Stays a union of the exact keys because the object is checked with `satisfies`. A type
 * annotation on the object would widen this to `string`.
 */
export type DefaultRoleName = keyof typeof defaultRoles;

/** What a default role allows until somebody changes it. */
export function usualRights(name: string): RoleRights | undefined {
  // Searches the object's own entries because `name` can be any string. Plain indexing with
  // 'toString' would find an inherited function, while this finds nothing.
  const role = Object.entries<DefaultRole>(defaultRoles).find(([known]) => known === name)?.[1];
  if (!role) return undefined;
  const { permissions, maxDiscount } = role;
  // Only the name decides who is an owner: 'admin' has the same permissions but gets `isOwner`
  // false. `??` keeps a limit of 0 and turns just a missing one into null, so the technician gets
  // 0, the cashier 5 and the owner null.
  return {
    isOwner: name === 'owner',
    permissions,
    maxDiscountPercent: maxDiscount ?? null,
    statusTargets: null,
  };
}
