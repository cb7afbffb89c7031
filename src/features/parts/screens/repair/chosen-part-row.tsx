/*
 * Shows one chosen part with its quantity, a stepper and, for an open price, a price field. The
 * price is bound straight to the form line, while the quantity changes only through `onChange`,
 * which the dialog turns into a call of `withMore`. Two notes may appear under the name: the error
 * from the form's check and the warning about stock.
 */
import { useText } from '#core/l10n/language.ts';
import { add, remove } from '#core/l10n/messages.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { Announced } from '#core/ui/announced.tsx';
import { AmountField } from '#core/ui/fields/amount-field.tsx';
import { Stepper } from '#core/ui/fields/stepper.tsx';
import type { FormLine } from '#core/ui/form/form-fields.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { availableQty } from '../../data/stock/stock-level.ts';
import { partFields } from '../../texts.ts';
import type { ChosenPart } from './chosen-parts.ts';
import { notEnough } from './texts.ts';

interface ChosenPartRowProps {
  line: FormLine<ChosenPart>;
  /**
   * The pieces will leave the stock, so it warns if there are too few. They can be taken all the same: the technician
   * has them in hand.
   */
  leavesStock: boolean;
  /**
   * Gets a step, not the new quantity. A step of -1 on the last piece takes the part off the list,
   * and this row goes with it.
   */
  onChange: (by: 1 | -1) => void;
}

export function ChosenPartRow({ line, leavesStock, onChange }: ChosenPartRowProps) {
  const t = useText();
  const format = useFormats();
  const { part, qty } = line.values;
  // The warning needs a part whose stock is tracked and fewer pieces than chosen: with 2
  // available, a quantity of 2 shows nothing and 3 shows the note.
  const available = availableQty(part);
  // This comes from `checkChoice` and is separate from the stock warning below, which has no part
  // in that check.
  const tooMany = line.error('qty');
  return (
    <SectionRow
      label={
        <Stack gap={1}>
          {part.name}
          {tooMany && (
            <Note tone="danger" testId={`picker-qty-error-${part.id}`}>
              {tooMany}
            </Note>
          )}
          {leavesStock && part.trackStock && available < qty && (
            <Note tone="danger">{t(notEnough, { quantity: format.quantity(available) })}</Note>
          )}
        </Stack>
      }
      end={
        <>
          <Announced>{`${part.name} · ${format.quantity(qty)}`}</Announced>
          {part.priceMode === 'open' && (
            <AmountField
              {...line.field('price')}
              label={t(partFields.sellPrice)}
              required
              autoFocus
              testId={`picker-price-${part.id}`}
            />
          )}
          <Stepper
            less={{ label: t(remove), onPress: () => onChange(-1), testId: `picker-minus-${part.id}` }}
            more={{ label: t(add), onPress: () => onChange(1), testId: `picker-plus-${part.id}` }}
          >
            <span data-testid={`picker-qty-${part.id}`}>{format.quantity(qty)}</span>
          </Stepper>
        </>
      }
      testId={`picker-selected-${part.id}`}
    />
  );
}
