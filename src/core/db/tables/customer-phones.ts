/*
 * Declares the synced phone numbers of customers, with two digit fields beside the number itself.
 */
import { phoneLabels } from '#core/codes/customers.ts';
import { boolean, code, nullable, string, timestamp, uuid } from '../column.ts';
import { syncedTable } from '../table.ts';

/**
 * phone is immutable, so a changed number means a new row rather than an update. phoneDigits and
 * nationalDigits have no default, so whoever creates a row must fill both along with phone.
 */
export const customerPhones = syncedTable('customer_phones', {
  sync: {
    order: 13,
    operations: ['create', 'update', 'delete'],
    offline: ['create', 'update', 'delete'],
    scope: 'tenant',
    policy: 'fieldLww',
  },
  columns: {
    customerId: uuid(),
    phone: string({ policy: 'immutable' }),
    phoneDigits: string(),
    nationalDigits: string(),
    label: code(phoneLabels, { default: 'mobile' }),
    isPrimary: boolean({ default: false }),
    isWhatsapp: boolean({ default: true }),
    flaggedWrongNumberAt: nullable(timestamp()),
  },
  indexes: [['customerId'], ['phone'], ['nationalDigits']],
});
