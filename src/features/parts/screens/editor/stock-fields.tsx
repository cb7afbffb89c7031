/*
 * Draws the part form's section on quality, packs and stock. It holds no state: each field is
 * bound by name to the shared form, and the stock tracking switch decides whether the threshold,
 * reorder quantity, location and initial quantity are drawn. The rules for these values are in
 * checkPart, which skips the three stock quantities while tracking is off, so a hidden field
 * cannot block saving.
 */
import { partQualities } from '#core/codes/parts.ts';
import { textLimits } from '#core/data/text-limits.ts';
import { useText } from '#core/l10n/language.ts';
import { codeOptions } from '#core/ui/fields/option.ts';
import { QuantityField } from '#core/ui/fields/quantity-field.tsx';
import { SelectField } from '#core/ui/fields/select-field.tsx';
import { Switch } from '#core/ui/fields/switch.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { FullWidth } from '#core/ui/form/form-grid.tsx';
import { FormSection } from '#core/ui/form/form-section.tsx';
import type { FormOf } from '#core/ui/form/use-form.ts';
import { partFields } from '../../texts.ts';
import * as texts from './texts.ts';
import type { TypedPart } from './typed-part.ts';

/** The quality and brand of a part, its pack size, and whether and where its stock is kept. */
export function StockFields({ form, isNew }: { form: FormOf<TypedPart>; isNew: boolean }) {
  const t = useText();
  // Quality has an extra option with the value null, so that a choice can be taken back. The text
  // lengths come from the shared textLimits. An empty reorder quantity is allowed and saved as
  // null, while the threshold must be filled in, if only with 0. The initial quantity is asked for
  // new parts only, since savePart passes it to create and never to change. Hiding the stock
  // fields does not itself clear what was typed in them.
  return (
    <FormSection>
      <SelectField
        {...form.field('quality')}
        label={t(partFields.quality)}
        options={[{ value: null, label: t(texts.notSet) }, ...codeOptions(t, partQualities)]}
        testId="part-form-quality"
      />
      <TextField
        {...form.field('brand')}
        label={t(partFields.partBrand)}
        maxLength={textLimits.part.brand}
        testId="part-form-brand"
      />
      <QuantityField
        {...form.field('packQty')}
        label={t(partFields.packQty)}
        helper={t(texts.packQtyHint)}
        required
        testId="part-form-pack-qty"
      />
      <FullWidth>
        <Switch
          {...form.box('trackStock')}
          label={t(texts.trackStock)}
          detail={t(texts.trackStockHint)}
          testId="part-form-track-stock"
        />
      </FullWidth>
      {form.values.trackStock && (
        <>
          <QuantityField
            {...form.field('alertThreshold')}
            label={t(partFields.alertThreshold)}
            required
            testId="part-form-threshold"
          />
          <QuantityField
            {...form.field('reorderQty')}
            label={t(texts.reorderQty)}
            helper={t(texts.reorderQtyHint)}
            testId="part-form-reorder"
          />
          <TextField
            {...form.field('location')}
            label={t(partFields.location)}
            maxLength={textLimits.part.location}
            testId="part-form-location"
          />
          {isNew && (
            <QuantityField
              {...form.field('initialQty')}
              label={t(texts.initialQty)}
              helper={t(texts.initialQtyHint)}
              testId="part-form-initial-qty"
            />
          )}
        </>
      )}
      <FullWidth>
        <Switch {...form.box('isActive')} label={t(partFields.active)} testId="part-form-active" />
      </FullWidth>
    </FormSection>
  );
}
