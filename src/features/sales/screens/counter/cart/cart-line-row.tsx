/*
 * Draws one cart line with its facts, its quantity buttons and its amount, and sends each change
 * to the cart under the line's `key`. The row holds no copy of the line: the buttons call
 * `changeCart`, and the new quantity or price comes back in the `line` prop. Editing takes another
 * path: `editCartLine` waits for a dialog, then writes the quantity and the price, while a used
 * device goes back to the function that sells devices.
 */
import { mdiClose, mdiMinus, mdiPlus } from '@mdi/js';
import { useEffect, useId, useRef } from 'react';
import { partPriceModes, partQualities } from '#core/codes/parts.ts';
import { priceTierLetters } from '#core/codes/sales.ts';
import { isolate, joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer } from '#core/providers/react.tsx';
import { IconButton } from '#core/ui/actions/icon-button.tsx';
import { useLongPress } from '#core/ui/actions/use-long-press.ts';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import { UserText } from '#core/ui/list/user-text.tsx';
import { NamedWith } from '#core/ui/named-with.ts';
import { WholeCodes } from '#core/ui/whole-codes.tsx';
import { stockLevelOf } from '#features/parts/data/index.ts';
import { stockLevelLabels } from '#features/parts/index.ts';
import {
  type CartLine,
  isOpenPrice,
  isPriceChanged,
  priceOf,
  removeLine,
  setPrice,
  setQuantity,
  stepLine,
} from '../../../data/cart/cart.ts';
import { cartRulesProvider } from '../../../data/cart/cart-provider.ts';
import { editLine } from '../dialogs/edit-line.tsx';
import { sellDeviceAs } from '../gallery/sell-device.ts';
import { changeCart } from '../use-cart.ts';
import styles from './cart-line-row.module.css';
import * as texts from './texts.ts';

/**
 * The parent owns the selection, so the row only reports a tap and draws what `selected` says.
 */
interface CartLineRowProps {
  line: CartLine;
  /** The keys `+` and `-` change this line. */
  selected: boolean;
  onSelect: () => void;
}

/** One line of the cart. A tap selects it; a long press or a right click edits it. */
export function CartLineRow({ line, selected, onSelect }: CartLineRowProps) {
  const t = useText();
  const format = useFormats();
  const container = useContainer();
  const { key, name, qty, part, usedDevice, tier, ownPrice } = line;
  // One handler for the long press and the right click, so both open the same editor.
  const edit = () => void editCartLine(container, line);
  // `onContextMenu` is kept out of `longPress` because the button below has its own handler for
  // that event, which calls this one first. Left in the spread, it would be overridden and never
  // run.
  const { onContextMenu, ...longPress } = useLongPress(edit);
  // True while an open price is still to be entered. The test is against `undefined`, so an
  // entered price of 0 counts as a price and is shown as money.
  const hasNoPrice = isOpenPrice(line) && ownPrice === undefined;
  // The small print under the name, in a fixed order. A fact that does not apply is false or
  // undefined here: a line at the retail tier has no tier letter, and a line without a part has no
  // SKU or quality.
  const price = joinFacts([
    hasNoPrice ? t(partPriceModes.labels.open) : format.money(priceOf(line)),
    tier !== 'retail' && priceTierLetters[tier],
    isPriceChanged(line) && t(texts.priceChanged),
    part?.sku && isolate(part.sku),
    part?.quality && t(partQualities.labels[part.quality]),
    usedDevice && isolate(usedDevice.reference),
  ]);
  // The level is judged as if the sale were already done: with 5 in stock and 3 in the cart, it is
  // the level of 2. A line without a part has no level and so no warning.
  const level = part && stockLevelOf({ ...part, qtyCache: part.qtyCache - qty });
  const named = useId();
  // The effect below scrolls this box on the first render and after each change of `qty`. With
  // `nearest`, a row that is already fully in sight does not move.
  const box = useRef<HTMLDivElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: what was scanned last comes into sight
  useEffect(() => void box.current?.scrollIntoView({ block: 'nearest' }), [qty]);
  return (
    <div
      ref={box}
      className={selected ? `${styles.line} ${styles.selected}` : styles.line}
      data-testid={`pos-line-${key}`}
    >
      <button
        type="button"
        className={styles.words}
        aria-pressed={selected}
        {...longPress}
        onContextMenu={(event) => {
          // The long press sees the event first. If it prevents the default, it has dealt with the
          // event, and the next line stops so that the editor is not opened a second time.
          onContextMenu(event);
          if (event.defaultPrevented) return;
          // Without this, the browser's own menu would open along with the editor.
          event.preventDefault();
          edit();
        }}
        onClick={onSelect}
      >
        <span id={named} className={styles.name}>
          <UserText lines={2}>{name}</UserText>
        </span>
        <span className={styles.details}>
          <WholeCodes>{price}</WholeCodes>{' '}
          {(level === 'low' || level === 'out') && (
            <span className={styles.low}>{t(stockLevelLabels.low)}</span>
          )}
        </span>
      </button>
      <NamedWith value={named}>
        <span className={styles.steps}>
          <IconButton
            label={t(texts.oneLess)}
            icon={mdiMinus}
            size="m"
            onPress={() => changeCart(container, stepLine, key, -1)}
            testId={`pos-line-less-${key}`}
          />
          <span className={styles.qty} data-testid={`pos-line-qty-${key}`}>
            {format.quantity(qty)}
          </span>
          <IconButton
            label={t(texts.oneMore)}
            icon={mdiPlus}
            size="m"
            {...(!usedDevice && { onPress: () => changeCart(container, stepLine, key, 1) })}
            testId={`pos-line-more-${key}`}
          />
        </span>
        <span className={styles.total}>
          <MoneyText amount={qty * priceOf(line)} />
        </span>
        <span className={styles.remove}>
          <IconButton
            label={t(texts.removeLine)}
            icon={mdiClose}
            size="m"
            onPress={() => changeCart(container, removeLine, key)}
            testId={`pos-line-remove-${key}`}
          />
        </span>
      </NamedWith>
    </div>
  );
}

/**
 * Changes nothing until the dialog is answered.
 */
async function editCartLine(container: Container, line: CartLine): Promise<void> {
  const { key, part, usedDevice } = line;
  // A used device has no quantity to edit: its plus button gets no handler either. It is sold anew
  // with its own dialog instead.
  if (usedDevice) return sellDeviceAs(container, usedDevice);
  const { mayApplyDiscounts } = container.read(cartRulesProvider);
  // `isOpenPrice` goes in as the answer for this line, under the same name as the function. A free
  // line has no part, so `mayChangePrice` is false for it whatever the member's rights are.
  const edited = await editLine(container, {
    ...line,
    isOpenPrice: isOpenPrice(line),
    mayChangePrice: part !== undefined && mayApplyDiscounts,
  });
  if (!edited) return;
  // Two changes in a row, both by `key`: the cart may have changed while the dialog was open, so
  // `line` itself may be out of date.
  changeCart(container, setQuantity, key, edited.qty);
  changeCart(container, setPrice, key, edited.price);
}
