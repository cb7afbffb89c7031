/*
 * Holds what the counter screen shares between its parts: the visible tab, the selected line and
 * the refs that the shortcuts move the focus to. Keys and scanned codes end in functions that work
 * on the container, so they read the cart and its rules at the moment of the key press, not as of
 * the last render. Recording a sale runs through one action, which F9 and `cashIn` share.
 */
import { type RefObject, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { counterMethods } from '#core/codes/payments.ts';
import { useSearchShortcut } from '#core/navigation/shortcuts.ts';
import { useContainer } from '#core/providers/react.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { useShortcuts } from '#core/ui/page/use-shortcuts.ts';
import { mayFocusSearch } from '#core/ui/scan/code-hearers.ts';
import { useScanner } from '#core/ui/scan/use-scanner.ts';
import { lineOf, nextTier, removeLine, stepLine, toggleCredit, toggleMethod } from '../../data/cart/cart.ts';
import { cartProvider, cartRulesProvider } from '../../data/cart/cart-provider.ts';
import { chooseCustomer } from './cart/cart-customer.tsx';
import { changeDiscount } from './cart/cart-totals.tsx';
import { useKeptCart } from './cart/use-kept-cart.ts';
import { showRecordedSale } from './dialogs/show-recorded-sale.tsx';
import { searchTextProvider, takeCode } from './gallery/take-code.ts';
import { recordCart } from './record-cart.ts';
import { saleNotSaved } from './texts.ts';
import { changeCart } from './use-cart.ts';
import { useCartKeys } from './use-cart-keys.ts';

/** What a narrow screen shows. */
export type CounterTab = 'items' | 'cart';

/**
 * The component that renders the counter has to attach `search` and `payment`; while a ref is
 * empty, the shortcuts change the tab but move no focus.
 */
export interface Counter {
  readonly tab: CounterTab;
  show(tab: CounterTab): void;
  /** The line that the keys `+` and `-` change. If none is selected, they change the last one. */
  readonly selected: string | undefined;
  toggle(line: string): void;
  readonly search: RefObject<HTMLInputElement | null>;
  readonly payment: RefObject<HTMLFieldSetElement | null>;
  /** A sale is being recorded. */
  readonly busy: boolean;
  cashIn(): void;
}

/** The state of the counter, with its keyboard shortcuts and its barcode scanner. */
export function useCounter(): Counter {
  const container = useContainer();
  useKeptCart();
  const [tab, show] = useState<CounterTab>('items');
  const [selected, select] = useState<string>();
  const search = useRef<HTMLInputElement>(null);
  const payment = useRef<HTMLFieldSetElement>(null);

  // `flushSync` renders the items tab before the next line runs. Without it, the focus would be
  // set while the page still shows the earlier tab.
  function focusSearch() {
    flushSync(() => show('items'));
    search.current?.focus();
    // What is typed next replaces an earlier search.
    search.current?.select();
  }

  function goToPayment() {
    flushSync(() => show('cart'));
    const { lines, tender } = container.read(cartProvider);
    const isOpen = tender.amounts.length === 0;
    // Cash is preselected just for a cart with lines and no amounts yet. Pressing F8 again once an
    // amount is there leaves the tender alone, where a second toggle would alter it.
    if (isOpen && lines.length > 0) changeCart(container, toggleMethod, 'cash');
    payment.current?.querySelector<HTMLElement>('[tabindex="0"]')?.focus();
  }

  const recording = useAction(
    () => recordCart(container),
    async (sold) => {
      // Without a recorded sale, the selection and the search text stay as they are.
      if (!sold) return;
      select(undefined);
      // The next customer wants something else.
      container.set(searchTextProvider, '');
      // Waits until this is over, so the focus does not jump to the search field underneath.
      await showRecordedSale(container, sold);
      if (mayFocusSearch(container)) focusSearch();
      else show('items');
    },
    { failed: saleNotSaved },
  );

  const may = () => container.read(cartRulesProvider);
  useScanner((code) => takeCode(container, code), { hearsBelow: true });
  useSearchShortcut(focusSearch);
  useShortcuts({
    F2: focusSearch,
    F3: () => chooseCustomer(container),
    F4: () => may().mayUsePriceTiers && changeCart(container, nextTier),
    F6: () => may().mayApplyDiscounts && changeDiscount(container),
    F8: goToPayment,
    F9: recording.run,
  });

  const step = (by: 1 | -1) => () => {
    const cart = container.read(cartProvider);
    // A selected key that finds no line falls back to the last line, and an empty cart gives
    // undefined, so nothing is stepped.
    const line = (selected && lineOf(cart, selected)) || cart.lines.at(-1);
    if (line) changeCart(container, stepLine, line.key, by);
  };
  // The payment methods take the digits from 1 in the order of `counterMethods`, and credit takes
  // the next one: with three methods, 1 to 3 toggle them and 4 toggles credit. Adding a method
  // therefore moves the key for credit.
  const cartKeys = {
    '+': step(1),
    '-': step(-1),
    Delete() {
      if (selected) changeCart(container, removeLine, selected);
      select(undefined);
    },
    ...Object.fromEntries(
      counterMethods.map((method, index) => [index + 1, () => changeCart(container, toggleMethod, method)]),
    ),
    [counterMethods.length + 1]: () => may().maySellOnCredit && changeCart(container, toggleCredit),
  };
  useCartKeys(cartKeys);

  return {
    tab,
    show,
    selected,
    toggle: (line) => select(line === selected ? undefined : line),
    search,
    payment,
    busy: recording.busy,
    cashIn: recording.run,
  };
}
