/*
 * Opens a small dialog for a name, a unit price and a quantity, and hands them back as plain
 * values. Nothing is added to the cart here: the caller gets the line from the promise and has to
 * add it. The form's `check` judges the input, `save` turns it into a `FreeLine`, and `done`
 * closes the dialog with that result.
 */
import { textLimits } from '#core/data/text-limits.ts';
import { useText } from '#core/l10n/language.ts';
import type { TypedNumber } from '#core/money/typed-number.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer } from '#core/providers/react.tsx';
import { AmountField } from '#core/ui/fields/amount-field.tsx';
import { QuantityField } from '#core/ui/fields/quantity-field.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { missing, wrongAmount, wrongQuantity } from '#core/ui/form/checks.ts';
import { FormDialog } from '#core/ui/form/form-dialog.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { cartProvider } from '../../../data/cart/cart-provider.ts';
import * as texts from './texts.ts';

export interface FreeLine {
  readonly name: string;
  readonly unitPrice: number;
  readonly qty: number;
}

/** Asks for the name and price of an article that is not in the shop's stock. */
export function askForFreeLine(container: Container): Promise<FreeLine | undefined> {
  return showModal<FreeLine>(container, <FreeLineDialog />, { size: 's' });
}

function FreeLineDialog() {
  const t = useText();
  // The price starts as undefined and not as 0, so a forgotten price counts as missing while a
  // typed 0 is accepted.
  const form = useForm(
    { name: '', unitPrice: undefined as TypedNumber, qty: 1 as TypedNumber },
    {
      of: `free-line ${useContainer().read(cartProvider).id}`,
      // `??` goes on to the second check only if nothing is missing. The price check also gets the
      // quantity, so whether a price passes can depend on it.
      check: ({ name, unitPrice, qty }) => ({
        name: missing(name),
        unitPrice: missing(unitPrice) ?? wrongAmount(unitPrice, { mayBeZero: true, times: qty }),
        qty: missing(qty) ?? wrongQuantity(qty, { most: 100_000 }),
      }),
      // Relies on `check`: `Number(undefined)` would be NaN.
      save: async ({ name, unitPrice, qty }): Promise<FreeLine> => ({
        name: name.trim(),
        unitPrice: Number(unitPrice),
        qty: Number(qty),
      }),
      done: useClose<FreeLine>(),
    },
  );
  return (
    <FormDialog title={t(texts.freeLine)} form={form} testIds={{ save: 'pos-free-save' }}>
      <TextField
        {...form.field('name')}
        label={t(texts.description)}
        maxLength={textLimits.freeLine}
        required
        autoFocus
        testId="pos-free-name"
      />
      <AmountField {...form.field('unitPrice')} label={t(texts.unitPrice)} required testId="pos-free-price" />
      <QuantityField {...form.field('qty')} label={t(texts.quantity)} required testId="pos-free-qty" />
    </FormDialog>
  );
}
