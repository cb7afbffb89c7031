import { setting, type TenantSettings } from '#core/shop/tenant-settings.ts';

const isCharged = setting('cases.storage_fee_enabled', false);
const freeDays = setting('cases.storage_fee_after_days', 30);
const feePerDay = setting('cases.storage_fee_per_day', 0);
const highestFee = setting('cases.storage_fee_cap', (stored) =>
  typeof stored === 'number' ? Math.max(0, Math.trunc(stored)) : Number.POSITIVE_INFINITY,
);

/** The fee for storing a finished repair for so many days, by the shop's settings. */
export function storageFee(days: number, settings: TenantSettings): number {
  if (!isCharged.of(settings)) return 0;
  const charged = Math.max(0, days - freeDays.of(settings)) * Math.max(0, feePerDay.of(settings));
  return Math.min(charged, highestFee.of(settings));
}
