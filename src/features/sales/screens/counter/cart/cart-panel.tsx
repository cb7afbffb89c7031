/*
 * Puts the cart together: a head with the customer and the cart's actions, the lines or a hint
 * when there are none, and a foot with the totals and the payment. Cart data comes from `useCart`,
 * while the selected line, the busy state and the payment come from the `counter` prop. Children
 * read the cart themselves, so little is handed down. Once `counter.busy` is set, the whole
 * section is inert, head and payment included.
 */
import { mdiBroom, mdiCartOutline, mdiNotePlusOutline } from '@mdi/js';
import { useContext } from 'react';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useContainer } from '#core/providers/react.tsx';
import { IconButton } from '#core/ui/actions/icon-button.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { StateView } from '#core/ui/feedback/state-view.tsx';
import { ListAndFoot } from '#core/ui/layout/list-and-foot.tsx';
import { TabName } from '#core/ui/layout/tabs.tsx';
import { addFreeLine, itemCount, renewed } from '../../../data/cart/cart.ts';
import { askForFreeLine } from '../dialogs/ask-for-free-line.tsx';
import { freeLine } from '../dialogs/texts.ts';
import { CashIn } from '../payment/cash-in.tsx';
import { TenderPanel } from '../payment/tender-panel.tsx';
import { useCart } from '../use-cart.ts';
import type { Counter } from '../use-counter.ts';
import { CartCustomer } from './cart-customer.tsx';
import { CartLineRow } from './cart-line-row.tsx';
import styles from './cart-panel.module.css';
import { CartTotals } from './cart-totals.tsx';
import { mayEmptyCart } from './empty-cart.ts';
import * as texts from './texts.ts';

/** The cart with its lines, its total and its payment. */
export function CartPanel({ counter }: { counter: Counter }) {
  // The lines are drawn in the order of the cart. Each row has the line's own key, so its element
  // and its scroll position handling stay with that line when another one is removed.
  const t = useText();
  const [cart] = useCart();
  return (
    // `inert`: while the sale is being recorded, the cart takes no changes.
    <section className={styles.panel} aria-label={t(texts.cart)} inert={counter.busy}>
      <Head />
      <ListAndFoot
        foot={
          <div className={styles.payment}>
            <CartTotals />
            <TenderPanel focus={counter.payment} />
          </div>
        }
      >
        {cart.lines.length === 0 ? (
          <StateView
            icon={mdiCartOutline}
            title={t(texts.emptyCart)}
            message={t(texts.emptyCartMessage)}
            testId="pos-cart-empty"
          />
        ) : (
          cart.lines.map((line) => (
            <CartLineRow
              key={line.key}
              line={line}
              selected={line.key === counter.selected}
              onSelect={() => counter.toggle(line.key)}
            />
          ))
        )}
      </ListAndFoot>
      <CashIn counter={counter} />
    </section>
  );
}

/**
 * The actions on the cart as a whole. The count in the title comes from `itemCount`, formatted as
 * a quantity before it goes into the text.
 */
function Head() {
  const t = useText();
  const format = useFormats();
  const container = useContainer();
  const [cart, change] = useCart();
  // Where the panel is shown in a tab that has a name, the title is left out, as the tab already
  // gives it.
  const isNamed = useContext(TabName) !== undefined;

  // The free line is added only once its dialog has been answered. Closing the dialog leaves the
  // cart alone.
  async function addLine() {
    const line = await askForFreeLine(container);
    if (line) change(addFreeLine, line);
  }

  // The question must be awaited: a promise is always truthy, so without `await` the cart would be
  // renewed before the member has answered.
  async function empty() {
    if (await mayEmptyCart(container)) change(renewed);
  }

  // The button that empties the cart gets its handler only while there are lines. A customer
  // without lines is removed with the button beside their name.
  return (
    <header className={styles.head} data-testid="pos-cart-header">
      {!isNamed && (
        <h2 className={styles.title}>
          {t(texts.cart)}{' '}
          <span className={styles.count}>
            {t(texts.itemsInCart, { count: format.quantity(itemCount(cart)) })}
          </span>
        </h2>
      )}
      <CartCustomer />
      <IntentButton
        label={t(freeLine)}
        icon={mdiNotePlusOutline}
        variant="transparent"
        size="m"
        onPress={addLine}
        testId="pos-free-line"
      />
      <IconButton
        label={t(texts.emptyTheCart)}
        icon={mdiBroom}
        size="m"
        {...(cart.lines.length > 0 && { onPress: empty })}
        testId="pos-clear"
      />
    </header>
  );
}
