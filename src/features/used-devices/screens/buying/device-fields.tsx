/*
 * Collects what is bought: the kind of device, its make, serial number, condition, checks and the
 * two prices. The inputs keep no copy of their own; they show `form.values` and write back through
 * the form, so other parts of the purchase screen that use the same form see the changes. Tips
 * stand above the fields and a planned margin appears below the prices once it can be worked out.
 */
import { useState } from 'react';
import { functionalChecks } from '#core/codes/devices.ts';
import { usedDeviceConditions } from '#core/codes/used-devices.ts';
import { useText } from '#core/l10n/language.ts';
import { numberIn } from '#core/money/typed-number.ts';
import { useWatch } from '#core/providers/react.tsx';
import { deviceCategoriesProvider } from '#core/shop/device-categories.ts';
import { Banner } from '#core/ui/feedback/banner.tsx';
import { AmountField } from '#core/ui/fields/amount-field.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import type { FormOf } from '#core/ui/form/use-form.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { CodeChips, DeviceKindField, FunctionalChecksPanel } from '#features/cases/index.ts';
import { ClosedRegister } from '#features/cash-register/index.ts';
import { category } from '../../texts.ts';
import styles from './buying.module.css';
import { ImeiField } from './imei-field.tsx';
import * as texts from './texts.ts';
import type { TypedPurchase } from './typed-purchase.ts';

/** The device that is bought, its condition and its price. */
export function DeviceFields({ form }: { form: FormOf<TypedPurchase> }) {
  const t = useText();
  // Until the categories are loaded the list is empty, which hides the choice of kind just as a
  // single category does. The form then keeps the category it already has.
  const categories = useWatch(deviceCategoriesProvider).data ?? [];
  // These three are read directly because their inputs take a value and a change handler, unlike
  // the text fields, which get everything from `form.field`. Each handler passes only the value
  // that changed.
  const { deviceCategoryId, condition, checks } = form.values;
  return (
    <Stack gap={4}>
      <Tips />
      {categories.length > 1 && (
        <DeviceKindField
          label={t(category)}
          value={deviceCategoryId}
          onChange={({ id }) => form.change({ deviceCategoryId: id })}
          error={undefined}
          keyPrefix="used-device"
        />
      )}
      <div className={styles.pairs}>
        <TextField {...form.field('brand')} label={t(texts.brand)} testId="used-device-brand" />
        <TextField {...form.field('model')} label={t(texts.model)} testId="used-device-model" />
        <TextField {...form.field('storage')} label={t(texts.storage)} testId="used-device-storage" />
        <TextField {...form.field('color')} label={t(texts.color)} testId="used-device-color" />
      </div>
      <ImeiField form={form} />
      <CodeChips
        label={t(texts.condition)}
        codes={usedDeviceConditions}
        offered={usedDeviceConditions.all}
        chosen={condition}
        onChange={(condition) => form.change({ condition })}
        keyPrefix="used-device-condition"
      />
      <FunctionalChecksPanel
        keyPrefix="used-device-check"
        checks={functionalChecks.all}
        values={checks}
        onChange={(checks) => form.change({ checks })}
      />
      <PriceFields form={form} />
    </Stack>
  );
}

/** Advice for buying. It can be closed until the page is opened again. */
function Tips() {
  const t = useText();
  // Kept in the component and not in the form, so closing the tips does not alter the purchase.
  const [isShown, setShown] = useState(true);
  if (!isShown) return null;
  return (
    <Banner
      message={t(texts.tips, texts.imeiCode)}
      onDismiss={() => setShown(false)}
      testId="used-device-buy-tips"
    />
  );
}

/**
 * Shows the planned margin as soon as there is a price paid above 0 and an asking price. Paid 100
 * and asked 150 gives 50; asked 80 gives -20, which is shown too, as a loss is not refused here.
 * An asking price of 0 also counts as typed, while an empty one hides the line.
 */
function PriceFields({ form }: { form: FormOf<TypedPurchase> }) {
  const t = useText();
  // The form holds amounts as typed text. Both can come out undefined, which is why they are
  // tested before the subtraction.
  const paid = numberIn(form.values.purchasePrice);
  const asked = numberIn(form.values.askingPrice);
  return (
    <Stack>
      <div className={styles.prices}>
        <AmountField
          {...form.field('purchasePrice')}
          label={t(texts.purchasePrice)}
          required
          testId="used-device-price"
        />
        <AmountField
          {...form.field('askingPrice')}
          label={t(texts.askingPrice)}
          testId="used-device-asking-price"
        />
      </div>
      {paid !== undefined && paid > 0 && asked !== undefined && (
        <Note size="m" testId="used-device-buy-margin">
          {t(texts.plannedMargin)} <MoneyText amount={asked - paid} />
        </Note>
      )}
      <Note>{t(texts.fromTheTill)}</Note>
      <ClosedRegister />
    </Stack>
  );
}
