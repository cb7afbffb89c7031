/*
 * Declares the used devices a shop buys and resells, from purchase to sale, together with the
 * seller's identity details. The purchase can be linked to a cash session and an expense, and the
 * sale to a sale line.
 */
import { sellerIdTypes, usedDeviceStatuses } from '#core/codes/used-devices.ts';
import { code, currency, integer, json, money, nullable, string, timestamp, uuid } from '../column.ts';
import { syncedTable } from '../table.ts';

/**
 * status follows stateMachine, and transition is an operation of its own beside update. reference
 * is immutable, so it must be right at creation. askingPrice may be null, so a device can be in
 * stock before it has a price. The seller fields are nullable and sellerDataPurgedAt records their
 * removal, so a row can outlive the seller's data.
 */
export const usedDevices = syncedTable('used_devices', {
  since: 11,
  sync: {
    order: 31,
    operations: ['create', 'update', 'transition'],
    offline: ['create', 'update', 'transition'],
    scope: 'own',
    policy: 'fieldLww',
    permissions: ['parts.view_buy_price', 'used_devices.manage'],
  },
  columns: {
    reference: string({ policy: 'immutable' }),
    referenceSeq: nullable(integer()),
    deviceCategoryId: nullable(uuid()),
    brand: nullable(string()),
    model: nullable(string()),
    color: nullable(string()),
    serialImei: nullable(string()),
    storage: nullable(string()),
    condition: json({ default: '[]' }),
    checks: nullable(json()),
    purchasePrice: money(),
    askingPrice: nullable(money()),
    currency: currency(),
    status: code(usedDeviceStatuses, {
      default: 'in_stock',
      policy: 'stateMachine',
    }),
    sellerName: nullable(string()),
    sellerPhone: nullable(string()),
    sellerIdType: nullable(code(sellerIdTypes)),
    sellerIdNumber: nullable(string()),
    sellerIdAttachmentId: nullable(uuid()),
    sellerSignatureId: nullable(uuid()),
    purchasedAt: timestamp(),
    purchasedBy: nullable(uuid()),
    cashSessionId: nullable(uuid()),
    expenseId: nullable(uuid()),
    saleLineId: nullable(uuid()),
    soldAt: nullable(timestamp()),
    sellerDataPurgedAt: nullable(timestamp()),
    note: nullable(string()),
  },
  indexes: [['status'], ['serialImei'], ['reference']],
});
