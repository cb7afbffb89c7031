/*
 * Declares the shop's suppliers and the balance kept for each.
 */
import { boolean, money, nullable, shownTo, string } from '../column.ts';
import { syncedTable } from '../table.ts';

/**
 * balanceCache is the server's to compute and is shown with parts.view_buy_price. It may be null,
 * so a missing balance must not be read as 0. Edits need a connection.
 */
export const suppliers = syncedTable('suppliers', {
  sync: {
    order: 9,
    operations: ['create', 'update', 'delete'],
    offline: [],
    scope: 'tenant',
    policy: 'fieldLww',
    permissions: ['parts.view_buy_price'],
  },
  columns: {
    name: string(),
    contactName: nullable(string()),
    phone: nullable(string()),
    email: nullable(string()),
    address: nullable(string()),
    wilaya: nullable(string()),
    nif: nullable(string()),
    notes: nullable(string()),
    balanceCache: shownTo(
      ['parts.view_buy_price'],
      nullable(money({ default: 0, policy: 'serverComputed' })),
    ),
    isActive: boolean({ default: true }),
  },
});
