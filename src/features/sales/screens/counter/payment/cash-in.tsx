/*
 * Shows the button that closes the sale, labelled with the amount to collect now. Cart and rules
 * are watched, so label, issue and button follow each change in the tender. The recording itself
 * is left to the counter, which also says when it is busy.
 */
import { mdiCashRegister } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useWatch } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { cartAmounts } from '../../../data/cart/cart.ts';
import { cartIssues } from '../../../data/cart/cart-issues.ts';
import { cartRulesProvider } from '../../../data/cart/cart-provider.ts';
import { paidBy } from '../../../data/cart/tender.ts';
import { useCart } from '../use-cart.ts';
import type { Counter } from '../use-counter.ts';
import styles from './cash-in.module.css';
import * as texts from './texts.ts';

/** The button that records the sale. If the cart has an issue, it says which. */
export function CashIn({ counter }: { counter: Counter }) {
  const t = useText();
  const format = useFormats();
  const [cart] = useCart();
  const rules = useWatch(cartRulesProvider);
  // Only the first issue is shown, so the order in which `cartIssues` lists them decides which one
  // the member reads.
  const [issue] = cartIssues(cart, rules);
  const { total } = cartAmounts(cart);
  // On credit only the part paid now is collected: with a total of 10,000 and 4,000 paid, the
  // button says 4,000. The minimum keeps an overpaid tender from showing more than the total.
  const collected = cart.tender.onCredit ? Math.min(total, paidBy(cart.tender)) : total;
  // Nothing is collected now, so the label names the whole total as credit. A total of zero is
  // excluded and keeps the ordinary label.
  const isOnCredit = total > 0 && collected === 0;
  const label = t(isOnCredit ? texts.sellOnCredit : texts.cashIn, {
    amount: format.money(isOnCredit ? total : collected),
  });
  // Any issue takes `onPress` away, an empty cart included, though that one gets no note.
  return (
    <div className={styles.foot}>
      {issue && issue.kind !== 'empty' && (
        <Note tone="danger" size="m" testId="pos-issue">
          {t(texts.issueTexts[issue.kind], { most: format.percent(rules.highestDiscount) })}
        </Note>
      )}
      <IntentButton
        label={label}
        icon={mdiCashRegister}
        intent="positive"
        size="xl"
        shortcut="F9"
        loading={counter.busy}
        {...(!issue && { onPress: counter.cashIn })}
        leadsOn
        // On a phone, whoever comes from the bar with the total has read it there.
        isGrave={false}
        testId="pos-checkout"
      />
    </div>
  );
}
