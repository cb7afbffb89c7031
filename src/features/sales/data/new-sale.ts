import type { PaymentMethod } from '#core/codes/payments.ts';
import type { PriceTier } from '#core/codes/sales.ts';
import type { Currency } from '#core/money/currency.ts';
import type { Discount } from '#core/money/discount.ts';

/** What the counter sells to one customer at one time. Amounts are in centimes. */
export interface NewSale extends Discount {
  /** Made with the cart: however often it is saved, it is sold once. */
  readonly id: string;
  readonly customerId: string | null;
  readonly priceTier: PriceTier;
  readonly currency: Currency;
  readonly lines: readonly NewSaleLine[];
  /** What was paid in each way. The rest is the customer's debt. */
  readonly tenders: readonly NewTender[];
}

export interface NewSaleLine {
  /** The part that is sold; nothing for what is no part of the shop. */
  readonly partId: string | null;
  /** The used device that is sold. There is one of it. */
  readonly usedDeviceId?: string;
  readonly name: string;
  readonly qty: number;
  /** What the customer was told that one costs. */
  readonly unitPrice: number;
  readonly priceTier: PriceTier;
  /** Whether somebody typed another price than the part has. */
  readonly priceOverridden: boolean;
}

interface NewTender {
  readonly method: PaymentMethod;
  readonly amount: number;
}
