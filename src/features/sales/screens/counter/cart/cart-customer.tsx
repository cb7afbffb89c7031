/*
 * Shows who buys the cart, or a button to choose someone while nobody is set. Both states lead to
 * `chooseCustomer`, which opens the customer picker and writes the answer into the cart. The
 * component keeps no state of its own: it shows what `useCart` returns, and clears the customer by
 * setting `undefined` with the same `setCustomer` that sets one.
 */
import { mdiAccountOutline, mdiAccountPlusOutline, mdiClose } from '@mdi/js';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer } from '#core/providers/react.tsx';
import { IconButton } from '#core/ui/actions/icon-button.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { Icon } from '#core/ui/icon.tsx';
import { UserText } from '#core/ui/list/user-text.tsx';
import { addCustomer, pickCustomer } from '#features/customers/index.ts';
import { setCustomer } from '../../../data/cart/cart.ts';
import { changeCart, useCart } from '../use-cart.ts';
import styles from './cart-panel.module.css';
import * as texts from './texts.ts';

/** The customer of the sale. Needed only if something is left unpaid. */
export function CartCustomer() {
  const t = useText();
  const format = useFormats();
  const container = useContainer();
  const [{ customer }, change] = useCart();
  // The handler does not wait for the picker. The choice comes back through the cart, not through
  // a return value.
  const choose = () => chooseCustomer(container);
  if (!customer) {
    return (
      <div className={styles.customer}>
        <IntentButton
          label={t(addCustomer)}
          icon={mdiAccountPlusOutline}
          variant="transparent"
          size="m"
          shortcut="F3"
          tooltip={t(texts.whatCustomersAreFor)}
          onPress={choose}
          testId="pos-customer-add"
        />
      </div>
    );
  }
  const { name, phone } = customer;
  return (
    <div className={styles.customer} data-testid="pos-customer">
      <button type="button" className={styles.buyer} onClick={choose}>
        <Icon path={mdiAccountOutline} />
        <span className={styles.words}>
          <UserText>{name}</UserText>
          {phone && <span className={styles.phone}>{format.phone(phone)}</span>}
        </span>
      </button>
      <IconButton
        label={t(texts.removeCustomer)}
        icon={mdiClose}
        size="m"
        onPress={() => change(setCustomer, undefined)}
        testId="pos-customer-remove"
      />
    </div>
  );
}

/**
 * Takes the container instead of calling hooks, so it can be called from any event handler, not
 * only while a component renders.
 */
export async function chooseCustomer(container: Container): Promise<void> {
  // A picker that gives nothing back leaves the cart as it was, so a customer chosen earlier is
  // kept. `mayBeNew` is passed because the buyer may not be on file yet.
  const customer = await pickCustomer(container, { mayBeNew: true });
  if (customer) changeCart(container, setCustomer, customer);
}
