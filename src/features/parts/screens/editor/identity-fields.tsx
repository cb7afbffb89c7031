/*
 * Lays out the fields that say what a part is, for a new part as well as a stored one. Each input
 * is bound to the shared form by its field name, so nothing is saved or kept here; the form's
 * owner does that. Whether a stored part is passed decides the rules for the SKU and what the
 * photo and barcode fields can offer. The lists of categories and suppliers are watched, and their
 * fields appear once there is something to choose.
 */
import { partUnits } from '#core/codes/parts.ts';
import { textLimits } from '#core/data/text-limits.ts';
import { useText } from '#core/l10n/language.ts';
import { none, noneFeminine } from '#core/l10n/messages.ts';
import { useWatch } from '#core/providers/react.tsx';
import { CodeField } from '#core/ui/fields/code-field.tsx';
import { codeOptions, namedOptions } from '#core/ui/fields/option.ts';
import { SelectField } from '#core/ui/fields/select-field.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { FullWidth } from '#core/ui/form/form-grid.tsx';
import { FormSection } from '#core/ui/form/form-section.tsx';
import type { FormOf } from '#core/ui/form/use-form.ts';
import { partCategoriesProvider, partSuppliersProvider } from '../../data/catalogue/part-options.ts';
import type { PartSummary } from '../../data/catalogue/part-summary.ts';
import { partFields } from '../../texts.ts';
import { BarcodeField } from './barcode-field.tsx';
import { CompatibleModelsField } from './compatible-models-field.tsx';
import { PartPhotoField } from './part-photo-field.tsx';
import * as texts from './texts.ts';
import type { TypedPart } from './typed-part.ts';

interface IdentityFieldsProps {
  form: FormOf<TypedPart>;
  /**
   * Undefined means a new part. The SKU is then optional and comes with a hint, while a stored
   * part has to keep one.
   */
  stored: PartSummary | undefined;
}

/** The photo of a part, its name and SKU, its category, supplier and unit. */
export function IdentityFields({ form, stored }: IdentityFieldsProps) {
  const t = useText();
  // No data, whether still loading or failed, is treated as an empty list, so the category field
  // is left out instead of being shown with nothing to pick.
  const categories = useWatch(partCategoriesProvider).data ?? [];
  // Same rule as for the categories: the supplier field can appear after the first render, when
  // its data comes in.
  const suppliers = useWatch(partSuppliersProvider).data ?? [];
  // Both optional choices start with a null entry, so a category or supplier can be cleared again.
  // Category names go through t because they are translatable texts, whereas supplier options are
  // built from the suppliers as they are. The unit has no null entry, so one of the known units is
  // always picked from the list.
  return (
    <FormSection>
      <FullWidth>
        <PartPhotoField {...form.field('photo')} stored={stored?.photoAttachmentId ?? null} />
      </FullWidth>
      <TextField
        {...form.field('name')}
        label={t(partFields.name)}
        maxLength={textLimits.part.name}
        required
        testId="part-form-name"
      />
      <CodeField
        {...form.field('sku')}
        label={t(partFields.sku)}
        helper={stored ? undefined : t(texts.skuHint)}
        maxLength={textLimits.part.sku}
        required={stored !== undefined}
        testId="part-form-sku"
      />
      <BarcodeField form={form} stored={stored} />
      {/* Both come with a file. */}
      {categories.length > 0 && (
        <SelectField
          {...form.field('partCategoryId')}
          label={t(partFields.category)}
          options={[
            { value: null, label: t(noneFeminine) },
            ...categories.map(({ id, name }) => ({ value: id, label: t(name) })),
          ]}
          testId="part-form-category"
        />
      )}
      {suppliers.length > 0 && (
        <SelectField
          {...form.field('supplierId')}
          label={t(partFields.supplier)}
          options={[{ value: null, label: t(none) }, ...namedOptions(suppliers)]}
          testId="part-form-supplier"
        />
      )}
      <SelectField
        {...form.field('unit')}
        label={t(partFields.unit)}
        options={codeOptions(t, partUnits)}
        testId="part-form-unit"
      />
      <FullWidth>
        <CompatibleModelsField form={form} />
      </FullWidth>
    </FormSection>
  );
}
