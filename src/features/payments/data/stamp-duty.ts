import type { PaymentMethod, PaymentType } from '#core/codes/payments.ts';
import { wholeOf } from '#core/data/json-values.ts';
import type { Currency } from '#core/money/currency.ts';
import { setting, type TenantSettings } from '#core/shop/tenant-settings.ts';

/** The tax stamp on cash payments. Amounts in centimes, the rate in basis points. */
export interface StampDutySettings {
  readonly isCharged: boolean;
  readonly rateBp: number;
  readonly least: number | undefined;
  readonly most: number | undefined;
}

interface Payment {
  readonly amount: number;
  readonly method: PaymentMethod;
  readonly type: PaymentType;
}

/** Each 100 dinars that are begun count in full. */
const BLOCK = 10_000;

/** The stamp duty on a payment. The customer pays it on top, and it never reduces their debt. */
export function stampDutyFor({ amount, method, type }: Payment, settings: StampDutySettings): number {
  const isDue = method === 'cash' && (type === 'deposit' || type === 'partial' || type === 'final');
  if (!settings.isCharged || !isDue || amount <= 0 || settings.rateBp <= 0) return 0;
  const blocks = Math.ceil(amount / BLOCK);
  const wholeDinars = Math.floor((blocks * settings.rateBp * 2 + 100) / 200) * 100;
  return Math.min(Math.max(wholeDinars, settings.least ?? 0), settings.most ?? Number.POSITIVE_INFINITY);
}

const isCharged = setting('tax.stamp_duty_enabled', false);
const rateBp = setting('tax.stamp_duty_percent', readRate);
const least = setting('tax.stamp_duty_min', wholeOf);
const most = setting('tax.stamp_duty_max', wholeOf);

export function stampDutySettingsOf(settings: TenantSettings, currency: Currency): StampDutySettings {
  return {
    isCharged: currency === 'DZD' && isCharged.of(settings),
    rateBp: rateBp.of(settings),
    least: least.of(settings),
    most: most.of(settings),
  };
}

function readRate(stored: unknown): number {
  const percent = typeof stored === 'string' && stored.trim() !== '' ? Number(stored) : stored;
  return typeof percent === 'number' && Number.isFinite(percent) ? Math.round(percent * 100) : 100;
}
