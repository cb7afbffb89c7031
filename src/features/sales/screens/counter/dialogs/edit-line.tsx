/*
 * Edits one cart line in a small dialog and returns the new quantity and price without changing
 * the cart itself. `editLine` opens `LineEditor`, whose form starts from the line's present
 * values. The result leaves through `close`, either after saving or from the button that drops the
 * line's own price.
 */
import { partPriceModes } from '#core/codes/parts.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { numberIn, type TypedNumber } from '#core/money/typed-number.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { AmountField } from '#core/ui/fields/amount-field.tsx';
import { QuantityField } from '#core/ui/fields/quantity-field.tsx';
import { missing, wrongAmount, wrongQuantity } from '#core/ui/form/checks.ts';
import { FormDialog } from '#core/ui/form/form-dialog.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { cartProvider } from '../../../data/cart/cart-provider.ts';
import * as texts from './texts.ts';

export interface EditedLine {
  /**
   * May be 0, which the check accepts, so the caller has to handle a line without pieces.
   */
  readonly qty: number;
  /** Undefined for the usual price. */
  readonly price: number | undefined;
}

interface LineToEdit {
  readonly key: string;
  readonly name: string;
  readonly qty: number;
  /** The line sells a used device, so its quantity cannot be changed. */
  readonly isSingle?: boolean;
  /** The usual price of one piece. */
  readonly unitPrice: number;
  /**
   * Undefined while the line follows the usual price, or while no price has been typed for an open
   * one.
   */
  readonly ownPrice: number | undefined;
  /** The article has no fixed price. One is typed at each sale. */
  readonly isOpenPrice: boolean;
  /**
   * Makes no difference for an open price, whose field is shown in either case.
   */
  readonly mayChangePrice: boolean;
}

/** Asks for a quantity and, if the member may change it, a price. Undefined if the dialog was cancelled. */
export function editLine(container: Container, line: LineToEdit): Promise<EditedLine | undefined> {
  return showModal<EditedLine>(container, <LineEditor line={line} />, { size: 's' });
}

const mostPieces = 100_000;

function LineEditor({ line }: { line: LineToEdit }) {
  const t = useText();
  const format = useFormats();
  const close = useClose<EditedLine>();
  const { key, name, isSingle, unitPrice, ownPrice, isOpenPrice, mayChangePrice } = line;
  // An open price is asked for even where prices may not be changed, as `check` refuses such a
  // line without one.
  const hasPrice = isOpenPrice || mayChangePrice;
  const form = useForm(
    {
      qty: line.qty as TypedNumber,
      price: (isOpenPrice ? ownPrice : (ownPrice ?? unitPrice)) as TypedNumber,
    },
    {
      of: `cart-line ${useContainer().read(cartProvider).id} ${key}`,
      // Only an open price is reported as missing here, with a message that names the article. For
      // a fixed price, the usual one is there to fall back on.
      check: ({ qty, price }) => ({
        qty: missing(qty) ?? wrongQuantity(qty, { least: 0, most: mostPieces }),
        price:
          isOpenPrice && price === undefined
            ? { text: texts.priceMissing, values: { name } }
            : wrongAmount(price, { mayBeZero: true, times: qty }),
      }),
      async save({ qty, price }): Promise<EditedLine> {
        const typed = hasPrice ? numberIn(price) : undefined;
        // With a usual price of 500, a typed 500 becomes undefined, so the line goes on following
        // the usual price, while 450 is returned as 450. An open price is returned as typed even
        // if it equals `unitPrice`, because it has no usual price to follow.
        return { qty: Number(qty), price: typed === unitPrice && !isOpenPrice ? undefined : typed };
      },
      done: close,
    },
  );
  // Takes the quantity from the form, so a change from 2 to 3 is not lost when the price is
  // dropped. A field without a number falls back to the quantity the line came with.
  const backToTierPrice = () => close({ qty: numberIn(form.values.qty) ?? line.qty, price: undefined });

  // One field at most asks for the focus: the price if it is open or the line is a single device,
  // otherwise the quantity. A single device gets no quantity field, so its form keeps the quantity
  // it started with.
  return (
    <FormDialog
      title={name}
      form={form}
      closesAtOnce
      actions={
        mayChangePrice &&
        !isOpenPrice &&
        ownPrice !== undefined && (
          <IntentButton
            label={t(texts.backToTierPrice)}
            intent="neutral"
            variant="subtle"
            onPress={backToTierPrice}
            testId="pos-line-price-reset"
          />
        )
      }
      testIds={{ save: 'pos-line-save' }}
    >
      {!isSingle && (
        <QuantityField
          {...form.field('qty')}
          label={t(texts.quantity)}
          required
          autoFocus={!isOpenPrice}
          testId="pos-line-qty"
        />
      )}
      {hasPrice && (
        <AmountField
          {...form.field('price')}
          label={t(texts.unitPrice)}
          helper={isOpenPrice ? t(partPriceModes.labels.open) : format.money(unitPrice)}
          required={isOpenPrice}
          autoFocus={isOpenPrice || isSingle}
          testId="pos-line-price"
        />
      )}
    </FormDialog>
  );
}
