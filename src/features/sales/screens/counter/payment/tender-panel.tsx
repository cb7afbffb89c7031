/*
 * Lets the member choose how a sale is paid and enter the amounts. The panel keeps no state of its
 * own: each press or typed amount goes through `change` into the cart, and the tender read back
 * from there decides which buttons are pressed and which fields appear. Amount fields, the cash
 * field and the line with the rest are shown only when the tender calls for them.
 */
import { mdiPiggyBankOutline } from '@mdi/js';
import type { RefObject } from 'react';
import { counterMethods, paymentMethods } from '#core/codes/payments.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useWatch } from '#core/providers/react.tsx';
import { useChipKeys } from '#core/ui/chips/use-chip-keys.ts';
import { AmountField } from '#core/ui/fields/amount-field.tsx';
import { Icon } from '#core/ui/icon.tsx';
import { ClosedRegister } from '#features/cash-register/index.ts';
import { MethodAmountField, paymentMethodIcons } from '#features/payments/index.ts';
import {
  leftToPay,
  setCashReceived,
  setMethodAmount,
  toggleCredit,
  toggleMethod,
} from '../../../data/cart/cart.ts';
import { cartRulesProvider } from '../../../data/cart/cart-provider.ts';
import { changeDue, paidBy, takes } from '../../../data/cart/tender.ts';
import { useCart } from '../use-cart.ts';
import styles from './tender-panel.module.css';
import * as texts from './texts.ts';

/** How the customer pays: by one method, by several, or later. */
export function TenderPanel({ focus }: { focus: RefObject<HTMLFieldSetElement | null> }) {
  const t = useText();
  const format = useFormats();
  const [cart, change] = useCart();
  const { maySellOnCredit } = useWatch(cartRulesProvider);
  const { tender } = cart;
  const { amounts, cashReceived, onCredit } = tender;
  // Cash brings up the field for the money handed over, the change due and the notice about the
  // register, also when cash is only one of several methods.
  const paysCash = takes(tender, 'cash');
  const paid = paidBy(tender);
  // An overpaid cart would give a negative rest, so it is shown as 0. The overpayment itself is
  // reported as an issue beside the sale button.
  const left = Math.max(0, leftToPay(cart));
  const keys = useChipKeys();
  // Credit counts as a split even with a single method or none, because part of the total stays
  // open.
  const isSplit = amounts.length > 1 || onCredit;
  // Whoever pays a part by card lowers its amount, and taps the next way for the rest. Cash has its own field.
  const showsAmounts = isSplit || (amounts.length === 1 && !paysCash);
  // Cash alone shows just the cash field, and card alone shows its amount field. Cash and card
  // together show two amount fields plus the cash field. Credit without a method shows no amount
  // field, hence the extra check on the length. The line with paid and left appears for a split,
  // or as long as something is still to be paid, so it is also there before a method is chosen.
  return (
    <>
      <fieldset ref={focus} className={styles.payment} aria-label={t(texts.howItIsPaid)}>
        <div className={styles.methods} {...keys}>
          {counterMethods.map((method, index) => (
            <MethodButton
              key={method}
              number={index + 1}
              label={t(paymentMethods.labels[method])}
              icon={paymentMethodIcons[method]}
              selected={takes(tender, method)}
              onToggle={() => change(toggleMethod, method)}
              testId={`pos-method-${method}`}
            />
          ))}
          <MethodButton
            number={counterMethods.length + 1}
            label={t(texts.onCredit)}
            icon={mdiPiggyBankOutline}
            selected={onCredit}
            onToggle={maySellOnCredit ? () => change(toggleCredit) : undefined}
            testId="pos-method-credit"
          />
        </div>
      </fieldset>
      {showsAmounts && amounts.length > 0 && (
        <div className={styles.fields}>
          {amounts.map(({ method, amount }) => (
            <MethodAmountField
              key={method}
              method={method}
              value={amount}
              onChange={(typed) => change(setMethodAmount, method, typed)}
              testId={`pos-amount-${method}`}
            />
          ))}
        </div>
      )}
      {paysCash && (
        <div className={styles.cash}>
          <AmountField
            value={cashReceived}
            onChange={(typed) => change(setCashReceived, typed)}
            label={t(texts.cashReceived)}
            plain
            testId="pos-cash-received"
          />
          <p className={styles.change} data-testid="pos-change">
            {t(texts.change)}
            <strong>{format.money(changeDue(tender))}</strong>
          </p>
        </div>
      )}
      {paysCash && <ClosedRegister />}
      {(isSplit || left > 0) && (
        <p className={styles.left}>
          <span>{t(texts.paid, { amount: format.money(paid) })}</span>
          <span data-testid="pos-remaining">{t(texts.left, { amount: format.money(left) })}</span>
        </p>
      )}
    </>
  );
}

/**
 * Describes one button of the row. Methods are numbered from 1 in the order of `counterMethods`,
 * and credit takes the number after the last of them, so adding a method moves the key for credit.
 */
interface MethodButtonProps {
  /** The number key that chooses the same method. */
  number: number;
  label: string;
  icon: string;
  selected: boolean;
  /**
   * Undefined disables the button. The panel uses this for credit when the cart rules do not allow
   * it, so the button stays visible and keeps its number.
   */
  onToggle: (() => void) | undefined;
  testId: string;
}

/**
 * `aria-keyshortcuts` only announces the number to assistive technology. The key presses are
 * handled by the props from `useChipKeys` on the surrounding element, not here.
 */
function MethodButton({ number, label, icon, selected, onToggle, testId }: MethodButtonProps) {
  return (
    <button
      type="button"
      className={styles.method}
      aria-pressed={selected}
      aria-keyshortcuts={String(number)}
      disabled={!onToggle}
      onClick={onToggle}
      data-testid={testId}
    >
      <Icon path={icon} size={16} />
      <span className={styles.label}>
        <span className={styles.number}>{number} </span>
        {label}
      </span>
    </button>
  );
}
