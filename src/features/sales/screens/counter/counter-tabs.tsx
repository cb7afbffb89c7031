/*
 * Lays out the counter for narrow screens, with the gallery in one tab and the cart in the other.
 * The open tab is not kept here but in `counter`: a tap on a tab and a press on the bar both call
 * `counter.show`, and `counter.tab` brings the result back. The cart's tab label and the bar each
 * read the cart themselves and derive count and total from it, so they show the same figures.
 */
import { mdiCartOutline } from '@mdi/js';
import { joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import { Icon } from '#core/ui/icon.tsx';
import { useIsLow } from '#core/ui/layout/form-factor.ts';
import { Tabs } from '#core/ui/layout/tabs.tsx';
import { cartAmounts, itemCount } from '../../data/cart/cart.ts';
import { CartPanel } from './cart/cart-panel.tsx';
import styles from './counter-tabs.module.css';
import { GalleryPane } from './gallery/gallery-pane.tsx';
import * as texts from './texts.ts';
import { useCart } from './use-cart.ts';
import type { Counter, CounterTab } from './use-counter.ts';

/** The gallery and the cart as tabs, for narrow screens. */
export function CounterTabs({ counter }: { counter: Counter }) {
  const t = useText();
  const format = useFormats();
  const [cart] = useCart();
  const isLow = useIsLow();
  return (
    <Tabs
      value={counter.tab}
      onChange={(tab) => counter.show(tab as CounterTab)}
      tabs={[
        {
          id: 'items',
          label: t(texts.items),
          content: (
            <>
              <GalleryPane search={counter.search} />
              <CartBar onPress={() => counter.show('cart')} />
            </>
          ),
          testId: 'pos-tab-items',
        },
        {
          id: 'cart',
          // A low window has no room for the bar below the gallery.
          label: joinFacts([
            t(texts.cartOf, { count: format.quantity(itemCount(cart)) }),
            isLow && cart.lines.length > 0 && format.money(cartAmounts(cart).total),
          ]),
          content: <CartPanel counter={counter} />,
          testId: 'pos-tab-cart',
        },
      ]}
      fill
    />
  );
}

/** A bar below the gallery that shows the total and opens the cart. */
function CartBar({ onPress }: { onPress: () => void }) {
  const t = useText();
  const format = useFormats();
  const [cart] = useCart();
  // An empty cart has no bar. This return has to stay below the hooks: React needs the same hooks
  // in the same order at each render, and the first article added would otherwise change their
  // number.
  if (cart.lines.length === 0) return null;
  return (
    <button type="button" className={styles.bar} onClick={onPress} data-testid="pos-cart-bar">
      <Icon path={mdiCartOutline} />
      <span className={styles.label}>{t(texts.cartOf, { count: format.quantity(itemCount(cart)) })}</span>
      <MoneyText amount={cartAmounts(cart).total} />
    </button>
  );
}
