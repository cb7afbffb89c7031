/*
 * Maps each payment method to its icon. The `Record` type makes a new method fail to compile until
 * it has one; three methods share `mdiWeb`, so an icon alone does not identify a method.
 */
import {
  mdiBankOutline,
  mdiCash,
  mdiCellphone,
  mdiCheckbook,
  mdiCreditCardOutline,
  mdiWalletOutline,
  mdiWeb,
} from '@mdi/js';
import type { PaymentMethod } from '#core/codes/payments.ts';

export const paymentMethodIcons: Readonly<Record<PaymentMethod, string>> = {
  cash: mdiCash,
  card_tpe: mdiCreditCardOutline,
  ccp_baridimob: mdiCellphone,
  bank_transfer: mdiBankOutline,
  cheque: mdiCheckbook,
  chargily: mdiWeb,
  stripe: mdiWeb,
  paypal: mdiWeb,
  customer_credit: mdiWalletOutline,
};
