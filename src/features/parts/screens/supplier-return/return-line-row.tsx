/*
 * Draws one returned part with its current stock, a quantity field and a button to remove it. The
 * quantity lives in the return form's line, while the stock is watched separately, so it can
 * change while the dialog is open.
 */
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useWatch } from '#core/providers/react.tsx';
import { QuantityField } from '#core/ui/fields/quantity-field.tsx';
import type { FormLine } from '#core/ui/form/form-fields.ts';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import { RemovePartButton } from '../../components/picker/remove-part-button.tsx';
import { partDetailProvider } from '../../data/catalogue/part-detail.ts';
import styles from './return-line-row.module.css';
import { returnedQty, stock } from './texts.ts';
import type { TypedReturn } from './typed-return.ts';

/** One part of a return, with its quantity. */
export function ReturnLineRow({ line }: { line: FormLine<TypedReturn['lines'][number]> }) {
  const t = useText();
  const format = useFormats();
  const { part } = line.values;
  const { id, name } = part;
  // Until the details have loaded, the stock comes from the part as it was picked.
  const { qtyCache } = useWatch(partDetailProvider(id)).data ?? part;
  const qty = line.field('qty');
  // Shown at the quantity field, but just when that field has no error of its own, so a plain
  // typing mistake is reported first.
  const refusal = line.refusal();
  return (
    <SectionRow
      label={name}
      detail={t(stock, { quantity: format.quantity(qtyCache) })}
      end={
        <>
          <div className={styles.quantity}>
            <QuantityField
              {...qty}
              error={qty.error ?? refusal}
              label={t(returnedQty)}
              required
              testId={`supplier-return-qty-${id}`}
            />
          </div>
          <RemovePartButton name={name} onPress={line.remove} />
        </>
      }
      testId={`supplier-return-line-${id}`}
    />
  );
}
