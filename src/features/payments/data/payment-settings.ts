import { counterMethods, isOnlineMethod, type PaymentMethod, paymentMethods } from '#core/codes/payments.ts';
import { type Currency, shopCurrencyProvider } from '#core/money/currency.ts';
import { service } from '#core/providers/index.ts';
import { setting, type TenantSettings, tenantSettingsProvider } from '#core/shop/tenant-settings.ts';
import { type StampDutySettings, stampDutySettingsOf } from './stamp-duty.ts';

export interface PaymentSettings {
  /** How customers can pay, in the shop's order. */
  readonly methods: readonly PaymentMethod[];
  readonly stampDuty: StampDutySettings;
  /** The owner may delete a payment on the day it was made. */
  readonly ownerSameDayDelete: boolean;
}

const atTheCounter = paymentMethods.all.filter((method) => !isOnlineMethod(method));

const enabledMethods = setting('payments.methods_enabled', (enabled) =>
  Array.isArray(enabled) ? enabled.filter((method) => atTheCounter.includes(method)) : [],
);
const ownerMayDelete = setting('payments.owner_same_day_delete', true);

export const paymentSettingsProvider = service('paymentSettings', (ref) =>
  paymentSettingsOf(ref.watch(tenantSettingsProvider), ref.watch(shopCurrencyProvider)),
);

export function paymentSettingsOf(settings: TenantSettings, currency: Currency): PaymentSettings {
  const methods = enabledMethods.of(settings);
  return {
    methods: methods.length > 0 ? methods : atTheCounter,
    stampDuty: stampDutySettingsOf(settings, currency),
    ownerSameDayDelete: ownerMayDelete.of(settings),
  };
}

/** The methods that bring money in. Customer credit is not one: that money is in the shop already. */
export function manualPaymentMethods({ methods }: PaymentSettings): PaymentMethod[] {
  return methods.filter((method) => counterMethods.includes(method));
}
