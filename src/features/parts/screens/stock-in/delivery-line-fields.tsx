/*
 * Draws the fields for one part of a delivery and derives its hints from what is typed. The values
 * live in the form line passed in, so each edit goes back through it and the piece count and price
 * hint are worked out anew. The wrapping element carries the id from lineId, by which the delivery
 * form finds a line and scrolls to it. Choices that make no sense for the part, such as packs when
 * a pack holds one piece, are left out.
 */
import { textLimits } from '#core/data/text-limits.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { AmountField } from '#core/ui/fields/amount-field.tsx';
import { Checkbox } from '#core/ui/fields/checkbox.tsx';
import { namedOptions } from '#core/ui/fields/option.ts';
import { QuantityField } from '#core/ui/fields/quantity-field.tsx';
import { SelectField } from '#core/ui/fields/select-field.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import type { FormLine } from '#core/ui/form/form-fields.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { RemovePartButton } from '../../components/picker/remove-part-button.tsx';
import type { PartSummary } from '../../data/catalogue/part-summary.ts';
import { partFields } from '../../texts.ts';
import { type DeliveryLine, piecesOf } from './delivery.ts';
import styles from './delivery-line-fields.module.css';
import * as texts from './texts.ts';

/** The HTML id of the line for a part. */
export const lineId = ({ id }: PartSummary) => `delivered-${id}`;

/**
 * What the delivery form hands to each of its lines.
 */
interface DeliveryLineFieldsProps {
  /**
   * Gives access to the values of this line, binds its fields and removes it from the delivery.
   */
  line: FormLine<DeliveryLine>;
  /**
   * The choices for a line with its own supplier. If empty, that field is left out and the
   * reference alone can differ.
   */
  suppliers: readonly { readonly id: string; readonly name: string }[];
}

/** One part of a delivery: how many pieces or packs, and the cost of a piece. */
export function DeliveryLineFields({ line, suppliers }: DeliveryLineFieldsProps) {
  const t = useText();
  const format = useFormats();
  // Turning differs off hides the line's supplier and reference but does not erase them, so they
  // reappear when it is ticked again. deliveryOf leaves them out of the recorded delivery while it
  // is off.
  const { part, unitCost, inPacks, differs } = line.values;
  const { id, name, buyPrice, packQty } = part;
  // With 2 typed and packs of 10, this is 20 and shows below the quantity. It is undefined while
  // the quantity is not a number, and then the hint is left out.
  const pieces = piecesOf(line.values);
  // Only a hint, which does not block saving. Both prices are for one piece, also when the
  // quantity counts packs: 450 typed against a last price of 500 shows the 500. A part without an
  // earlier price has nothing to compare, and the typeof check skips an empty or unreadable cost.
  const isOtherPrice = buyPrice !== null && typeof unitCost === 'number' && unitCost !== buyPrice;
  return (
    <div id={lineId(part)}>
      <Section
        title={name}
        end={<RemovePartButton name={name} onPress={line.remove} />}
        testId={`stock-in-line-${id}`}
      >
        <Stack>
          {!part.isActive && (
            <Note tone="warning" testId={`stock-in-inactive-${id}`}>
              {t(texts.isActivated)}
            </Note>
          )}
          <div className={styles.figures}>
            <QuantityField
              {...line.field('qty')}
              label={t(texts.quantity)}
              helper={
                inPacks && pieces !== undefined
                  ? t(texts.piecesInAll, { count: format.quantity(pieces) })
                  : undefined
              }
              required
              testId={`stock-in-qty-${id}`}
            />
            <AmountField
              {...line.field('unitCost')}
              label={t(partFields.unitCost)}
              helper={isOtherPrice ? t(texts.lastBuyPrice, { amount: format.money(buyPrice) }) : undefined}
              required
              testId={`stock-in-cost-${id}`}
            />
          </div>
          {packQty > 1 && (
            <SelectField
              {...line.field('inPacks')}
              label={t(texts.entry)}
              options={[
                { value: false, label: t(texts.inPieces) },
                { value: true, label: t(texts.inPacks, { count: format.quantity(packQty) }) },
              ]}
              testId={`stock-in-mode-${id}`}
            />
          )}
          <Checkbox
            {...line.box('differs')}
            label={t(texts.otherSource)}
            testId={`stock-in-override-${id}`}
          />
          {differs && (
            <div className={styles.figures}>
              {suppliers.length > 0 && (
                <SelectField
                  {...line.field('supplierId')}
                  label={t(partFields.supplier)}
                  options={[{ value: null, label: t(texts.asStockIn) }, ...namedOptions(suppliers)]}
                  testId={`stock-in-line-supplier-${id}`}
                />
              )}
              <TextField
                {...line.field('reference')}
                label={t(texts.reference)}
                helper={t(texts.asStockIn)}
                maxLength={textLimits.delivery.reference}
                keepsCodes
                testId={`stock-in-line-reference-${id}`}
              />
            </div>
          )}
        </Stack>
      </Section>
    </div>
  );
}
