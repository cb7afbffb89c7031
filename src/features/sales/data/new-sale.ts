import type { PaymentMethod } from '#core/codes/payments.ts';
import type { PriceTier } from '#core/codes/sales.ts';
import type { Currency } from '#core/money/currency.ts';
import type { Discount } from '#core/money/discount.ts';

/** A sale at the counter, with amounts in centimes. */
export interface NewSale extends Discount {
  /** Made with the empty cart. Saving it twice still makes one sale. */
  readonly id: string;
  readonly customerId: string | null;
  readonly priceTier: PriceTier;
  readonly currency: Currency;
  readonly lines: readonly NewSaleLine[];
  /** The amounts paid by each method. Whatever is missing becomes the customer's debt. */
  readonly tenders: readonly NewTender[];
}

export interface NewSaleLine {
  /** Null for an article that is not in the shop's stock. */
  readonly partId: string | null;
  /** The used device, if the line sells one. Its quantity is 1. */
  readonly usedDeviceId?: string;
  readonly name: string;
  readonly qty: number;
  /** The price of one piece, as the customer was told. */
  readonly unitPrice: number;
  readonly priceTier: PriceTier;
  /** Somebody typed this price instead of the usual one. */
  readonly priceOverridden: boolean;
}

interface NewTender {
  readonly method: PaymentMethod;
  readonly amount: number;
}
