/** The permissions that the app asks about. The server may know more. */
export const permissions = [
  'cases.create',
  'cases.edit',
  'cases.change_status',
  'cases.set_price',
  'cases.delete',
  'cases.cancel',
  'cases.reopen',
  'cases.view_all',
  'cases.view_assigned',
  'cases.view_secrets',
  'cases.close_with_debt',
  'customers.view',
  'customers.manage',
  'customers.merge',
  'customers.anonymize',
  'parts.view',
  'parts.manage',
  'parts.view_buy_price',
  'stock.adjust',
  'payments.view',
  'payments.create',
  'payments.refund',
  'payments.reverse',
  'payments.write_off',
  'payments.delete',
  'cash.manage',
  'expenses.manage',
  'sales.create',
  'sales.void',
  'sales.on_credit',
  'sales.use_price_tiers',
  'discounts.apply',
  'quotes.view',
  'quotes.manage',
  'used_devices.manage',
  'reports.view',
  'reports.financial',
  'data.import',
  'data.export',
  'settings.manage',
  'users.manage',
  'roles.manage',
] as const;

export type Permission = (typeof permissions)[number];

/** Whether somebody holds all of these permissions. Options called `needs` are checked this way. */
export function mayAll(held: ReadonlySet<Permission>, needed: readonly Permission[]): boolean {
  return needed.every((permission) => held.has(permission));
}

/** Whether somebody holds at least one of these permissions, as `needsOneOf` asks. An empty list is open to everybody. */
export function mayAny(held: ReadonlySet<Permission>, needed: readonly Permission[]): boolean {
  return needed.length === 0 || needed.some((permission) => held.has(permission));
}
