import type { PaymentMethod } from '#core/codes/payments.ts';
import type { JsonObject } from '#core/data/json.ts';
import { required } from '#core/data/json-fields.ts';
import { isValidId } from '#core/data/new-id.ts';
import { isReason, reasonMissing } from '#core/data/reason.ts';
import { textLimits } from '#core/data/text-limits.ts';
import { currencyOf } from '#core/money/currency.ts';
import { readTenantSettings } from '#core/shop/tenant-settings.ts';
import { manualPaymentMethods, paymentSettingsOf } from '#features/payments/data/index.ts';
import { invalid, Refusal } from '../http/refusal.ts';
import type { ShopWriter } from '../store/shop-writer.ts';

// The fields that all requests for money have in common.

/** The id of the new payment. The device chooses it, so that a repeated request makes only one payment. */
export function idIn(body: JsonObject): string {
  const id = required(body, 'id', 'text');
  if (!isValidId(id)) throw new Refusal(422, 'validation_failed', { detail: 'id: expected a UUID' });
  return id;
}

export function amountIn(body: JsonObject): number {
  const amount = required(body, 'amount', 'number');
  if (!Number.isSafeInteger(amount) || amount <= 0) throw new Refusal(422, 'amount_invalid');
  return amount;
}

/** A payment method that is used at the counter. */
export async function methodIn({ tx, tenantId }: ShopWriter, body: JsonObject): Promise<PaymentMethod> {
  const settings = paymentSettingsOf(await readTenantSettings(tx, tenantId), currencyOf(undefined));
  const method = manualPaymentMethods(settings).find((enabled) => enabled === body.method);
  if (!method) throw new Refusal(422, 'method_not_enabled');
  return method;
}

export function reasonIn(body: JsonObject): string {
  const reason = required(body, 'reason', 'text').trim();
  if (!isReason(reason, textLimits.briefReason)) throw invalid({ reason: reasonMissing });
  return reason;
}

/**
 * Whether the member was shown this debt. Their device may lack those of other branches. An app that does not say what it
 * showed is taken to have shown all.
 */
export function wasListed({ listed }: JsonObject, id: string): boolean {
  return !Array.isArray(listed) || listed.includes(id);
}
