/*
 * Shows the subtotal, discount and total of the cart, and below them the margin for members with
 * the rights to it. The three amounts come from one call of `cartAmounts`, and the total goes on
 * to `Margin`, which sets it against the costs of the lines. A press on the discount runs
 * `changeDiscount`, which asks for a new one and writes it to the cart; the watched cart then
 * draws the new amounts.
 */
import { mdiSaleOutline } from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { sumOf } from '#core/data/group-by.ts';
import { useText } from '#core/l10n/language.ts';
import { screenTextProvider } from '#core/l10n/screen-language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { isArrivingProvider } from '#core/sync/arriving.ts';
import { Announced } from '#core/ui/announced.tsx';
import { Icon } from '#core/ui/icon.tsx';
import { useIsLow } from '#core/ui/layout/form-factor.ts';
import { askDiscount } from '#core/ui/modal/ask-discount.tsx';
import { costMethodSetting, unitCostOf } from '#features/parts/data/index.ts';
import { cartAmounts, setDiscount } from '../../../data/cart/cart.ts';
import { cartProvider, cartRulesProvider } from '../../../data/cart/cart-provider.ts';
import { saleDiscount } from '../dialogs/texts.ts';
import { changeCart, useCart } from '../use-cart.ts';
import styles from './cart-totals.module.css';
import * as texts from './texts.ts';

/** The totals of the cart. A press on the discount changes it. */
export function CartTotals() {
  const t = useText();
  const format = useFormats();
  const container = useContainer();
  const [cart] = useCart();
  const { mayApplyDiscounts } = useWatch(cartRulesProvider);
  const { subtotal, discountAmount, total } = cartAmounts(cart);
  // Null if the discount is not given as a percentage. The label then goes without one, and the
  // amount alone tells what is taken off.
  const { discountPercentBp } = cart.discount;
  // In a low window, nothing is there twice.
  const hasSubtotal = !useIsLow() || subtotal !== total;
  // Shared by the button and the plain row below, so a member without the right to give discounts
  // still sees the same figures. The amount is kept positive and negated only for display: 500 is
  // shown as -500, and 0 as a dash.
  const discount = (
    <>
      <span>
        {discountPercentBp === null
          ? t(texts.discount)
          : t(texts.discountOf, { percent: format.percent(discountPercentBp) })}
      </span>
      <span>{discountAmount > 0 ? format.money(-discountAmount) : '—'}</span>
    </>
  );
  return (
    <div className={styles.totals}>
      {hasSubtotal && (
        <div className={styles.row}>
          <span>{t(texts.subtotal)}</span>
          <span>{format.money(subtotal)}</span>
        </div>
      )}
      {mayApplyDiscounts ? (
        <button
          type="button"
          className={`${styles.row} ${styles.pressable}`}
          onClick={() => changeDiscount(container)}
          data-testid="pos-discount"
        >
          <Icon path={mdiSaleOutline} size={16} />
          {discount}
        </button>
      ) : (
        <div className={styles.row} data-testid="pos-discount">
          {discount}
        </div>
      )}
      <div className={`${styles.row} ${styles.total}`} data-testid="pos-total">
        <span>{t(texts.total)}</span>
        <span>{format.money(total)}</span>
      </div>
      <Margin total={total} />
      <Announced>{cart.lines.length > 0 ? `${t(texts.total)} ${format.money(total)}` : ''}</Announced>
    </div>
  );
}

/**
 * Reads the cart and the rules at the moment of the press, so it needs no hooks and can be called
 * from outside this component.
 */
export async function changeDiscount(container: Container): Promise<void> {
  const cart = container.read(cartProvider);
  // The discount is worked out on the subtotal, before any discount. Passing the total would take
  // the present discount off twice.
  const { subtotal: price } = cartAmounts(cart);
  const { highestDiscount: highest } = container.read(cartRulesProvider);
  const discount = await askDiscount(container, {
    of: cart.id,
    title: container.read(screenTextProvider)(saleDiscount),
    discount: cart.discount,
    price,
    highest,
    testIds: {
      value: 'pos-discount-value',
      percent: 'pos-discount-percent',
      remove: 'pos-discount-remove',
      save: 'pos-discount-save',
    },
  });
  // No answer keeps the present discount.
  if (discount) changeCart(container, setDiscount, discount);
}

/** The shop's margin, for members who may see it. */
function Margin({ total }: { total: number }) {
  const t = useText();
  const format = useFormats();
  const [{ lines }] = useCart();
  const may = useWatch(currentPermissionsProvider);
  const costMethod = useWatch(costMethodSetting);
  // Anything but a clear `false` counts as still arriving, so a state that is not known yet is
  // treated with caution.
  const mayArrive = useWatch(isArrivingProvider) !== false;
  // Both rights are needed. The check comes after the hooks because React needs the same hooks in
  // the same order on each render, even if the rights change meanwhile.
  if (!may.has('parts.view_buy_price') || !may.has('reports.financial')) return null;
  // The cost of each line, or null if it is unknown. A device counts once at its purchase price,
  // and a free line costs 0. The `&&` lets null through: multiplied, it would become 0 and pass
  // for a known cost.
  const costs = lines.map(({ part, usedDevice, qty }) => {
    if (usedDevice) return usedDevice.purchasePrice;
    const unitCost = part ? unitCostOf(part, costMethod, mayArrive) : 0;
    return unitCost && qty * unitCost;
  });
  // One unknown cost turns the margin into a dash, since a partial sum would show too much profit.
  // With a total of 1000, two parts at 300 and a device bought for 100, the margin is 1000 - 700 =
  // 300.
  return (
    <div className={`${styles.row} ${styles.margin}`} data-testid="pos-margin">
      <span>{t(texts.margin)}</span>
      <span>{costs.every((cost) => cost !== null) ? format.money(total - sumOf(costs)) : '—'}</span>
    </div>
  );
}
