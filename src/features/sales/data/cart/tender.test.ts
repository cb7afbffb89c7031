/*
 * Plays thousands of tap sequences on a cart and compares the resulting payments with a second,
 * simpler calculation. `orders` yields the sequences, the test applies each step to the cart and
 * notes the typed sums beside it, and `onPaper` works out the bill from the end state alone.
 * Agreement for each sequence shows that the order of taps leaves no trace beyond what is chosen
 * and typed.
 */
import { expect, it } from 'vitest';
import type { PaymentMethod } from '#core/codes/payments.ts';
import { sumOf } from '#core/data/group-by.ts';
import { numberIn } from '#core/money/typed-number.ts';
import {
  addFreeLine,
  type Cart,
  cartAmounts,
  emptyCart,
  leftToPay,
  setCashReceived,
  setMethodAmount,
  toggleCredit,
  toggleMethod,
} from './cart.ts';
import { changeDue, takes } from './tender.ts';

const methods: readonly PaymentMethod[] = ['cash', 'card_tpe', 'cheque'];
const addArticle = (cart: Cart) => addFreeLine(cart, { name: 'Câble', unitPrice: 50_000, qty: 1 });

/** What stands on the screen in the end, and nothing of how it came about. */
interface End {
  readonly total: number;
  readonly chosen: readonly PaymentMethod[];
  readonly onCredit: boolean;
  readonly typed: ReadonlyMap<PaymentMethod | 'received', number>;
}

/** The bill as somebody would work it out on paper. */
function onPaper({ total, chosen, onCredit, typed }: End) {
  // With a total of 100,000 and 20,000 typed for the card, cash without a typed sum pays 80,000.
  // If 220,000 was received, the change is 140,000.
  const others = sumOf(chosen, (method) => typed.get(method) ?? 0);
  const pays = (method: PaymentMethod) => typed.get(method) ?? total - others;
  // This is 0 as long as one chosen way has no typed sum, since that one takes the remainder.
  // Something is left only if each chosen way has a typed sum, or none is chosen.
  const left = total - sumOf(chosen, pays);
  const cash = chosen.includes('cash') ? pays('cash') : 0;
  return {
    paid: new Map(chosen.map((method) => [method, pays(method)])),
    change: Math.max(0, (typed.get('received') ?? cash) - cash),
    debt: onCredit ? left : 0,
    isBlocked: left > 0 && !onCredit,
  };
}

/** All orders in which a tap on three ways to pay, a further article and a typed sum can follow each other. */
function* orders(): Generator<readonly string[]> {
  // A way can come up more than once, so that it is also dropped and chosen again. Three taps make
  // 64 combinations; with 4 fields, 4 places for the article and 5 for the typing, that is 5,120
  // sequences.
  const ways = [...methods, 'credit'];
  for (const first of ways)
    for (const second of ways)
      for (const third of ways)
        for (const sum of [...methods, 'received'])
          for (let article = 0; article <= 3; article++)
            for (let typing = 0; typing <= 4; typing++)
              yield [first, second, third]
                .toSpliced(article, 0, 'article')
                .toSpliced(typing, 0, `type ${sum}`);
}

it('takes from each way to pay what the total and the typed sums say, in whatever order it was tapped', () => {
  const shown: unknown[] = [];
  const expected: unknown[] = [];
  for (const steps of orders()) {
    const typed = new Map<PaymentMethod | 'received', number>();
    let cart = addArticle(emptyCart('sale', 'DZD'));
    for (const step of steps) {
      // A plain tap on a method equals its own field name, while 'type cash' becomes 'cash' and
      // differs. The branches below tell the two apart by this.
      const field = step.replace('type ', '') as PaymentMethod | 'received';
      // Must be read before the step changes the cart. Cash alone has no field for its share, so
      // typing one is skipped, but the cash received can still be typed.
      const isCashAlone =
        cart.tender.amounts.length === 1 && takes(cart.tender, 'cash') && !cart.tender.onCredit;
      if (step === 'article') cart = addArticle(cart);
      else if (step === 'credit') cart = toggleCredit(cart);
      else if (step === field) cart = toggleMethod(cart, field as PaymentMethod);
      else if (field === 'received' && takes(cart.tender, 'cash')) {
        cart = setCashReceived(cart, 220_000);
        typed.set(field, 220_000);
      } else if (field !== 'received' && takes(cart.tender, field) && !isCashAlone) {
        // Less than the price of one article, so the typed sum never exceeds the total.
        cart = setMethodAmount(cart, field, 20_000);
        typed.set(field, 20_000);
      }
      // What was typed goes with its field.
      const { amounts, onCredit } = cart.tender;
      for (const method of methods) if (!takes(cart.tender, method)) typed.delete(method);
      if (!takes(cart.tender, 'cash')) typed.delete('received');
      // With cash and card chosen and 20,000 typed for cash, dropping the card makes cash pay
      // everything again, so the typed share no longer counts.
      if (amounts.length === 1 && !onCredit) typed.delete('cash');
    }
    const { tender } = cart;
    const chosen = tender.amounts.map(({ method }) => method);
    // The chosen ways and the credit come from the cart itself; the amounts, change and debt are
    // what is worked out independently.
    expected.push({
      steps,
      ...onPaper({ total: cartAmounts(cart).total, chosen, onCredit: tender.onCredit, typed }),
    });
    shown.push({
      steps,
      paid: new Map(tender.amounts.map(({ method, amount }) => [method, numberIn(amount)])),
      change: changeDue(tender),
      debt: tender.onCredit ? leftToPay(cart) : 0,
      isBlocked: leftToPay(cart) > 0 && !tender.onCredit,
    });
  }
  // Each entry carries its steps, so a difference shows which sequence led to it.
  expect(shown).toEqual(expected);
});
