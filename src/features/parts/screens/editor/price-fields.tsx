/*
 * Draws the price section of the part form and shapes it by price mode and by whether the member
 * sees costs. PriceFields offers the modes, the buying price and the two lower price tiers, and
 * leaves the one field that the mode decides to PriceOfMode. Both read and change the same form,
 * so a typed buying price at once changes the helper text under the margin or the selling price.
 * Nothing is checked or saved here.
 */
import { partPriceModes } from '#core/codes/parts.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { askedPrice } from '#core/money/asked-price.ts';
import { shopCurrencyProvider } from '#core/money/currency.ts';
import { numberIn } from '#core/money/typed-number.ts';
import { useWatch } from '#core/providers/react.tsx';
import { setting } from '#core/shop/tenant-settings.ts';
import { AmountField } from '#core/ui/fields/amount-field.tsx';
import { PercentField } from '#core/ui/fields/percent-field.tsx';
import { SegmentedChoice } from '#core/ui/fields/segmented-choice.tsx';
import { FullWidth } from '#core/ui/form/form-grid.tsx';
import { FormSection } from '#core/ui/form/form-section.tsx';
import type { FormOf } from '#core/ui/form/use-form.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { partMarginBp, sellPriceFromMargin } from '../../data/catalogue/part-price.ts';
import { partFields } from '../../texts.ts';
import * as texts from './texts.ts';
import { asksForMargin, type Editing, type TypedPart } from './typed-part.ts';

/** In percent. */
const defaultMarginSetting = setting('stock.default_margin_percent', 30);

/** The buying price of a part, and how its selling price is set: fixed, by margin, or typed at each sale. */
export function PriceFields({ form, editing }: { form: FormOf<TypedPart>; editing: Editing }) {
  const t = useText();
  const defaultMargin = useWatch(defaultMarginSetting);
  const { priceMode, marginBp } = form.values;
  // Members who do not see costs are offered the margin mode only while the form is already in it,
  // so that the current choice still shows. Once they pick another mode, the margin option goes
  // away.
  const offered = partPriceModes.all.filter(
    (mode) => mode !== 'margin' || editing.seesCosts || priceMode === 'margin',
  );
  // The handler after the spread replaces the one from form.field, because choosing margin may
  // have to set two values in one change. The default margin is in percent and marginBp in
  // hundredths of a percent, so 30 becomes 3000. It is filled in only while marginBp is undefined:
  // a margin of 0 or one typed before stays.
  return (
    <FormSection title={t(partFields.sellPrice)}>
      <FullWidth>
        <SegmentedChoice
          {...form.field('priceMode')}
          onChange={(mode) =>
            form.change({
              priceMode: mode,
              ...(mode === 'margin' && marginBp === undefined && { marginBp: defaultMargin * 100 }),
            })
          }
          label={t(partFields.sellPrice)}
          options={offered.map((mode) => ({ value: mode, label: t(partPriceModes.labels[mode]) }))}
          stretch
          testId="part-form-price-mode"
        />
      </FullWidth>
      {editing.seesCosts && (
        <AmountField
          {...form.field('buyPrice')}
          label={t(partFields.buyPrice)}
          unitInLabel
          required={asksForMargin(form.values, editing)}
          testId="part-form-buy"
        />
      )}
      <PriceOfMode form={form} editing={editing} />
      {priceMode !== 'open' && (
        <>
          <AmountField
            {...form.field('sellPriceSemiWholesale')}
            label={t(partFields.semiWholesale)}
            unitInLabel
            helper={t(texts.priceTierHint)}
            testId="part-form-sell-semi"
          />
          <AmountField
            {...form.field('sellPriceWholesale')}
            label={t(partFields.wholesale)}
            unitInLabel
            helper={t(texts.priceTierHint)}
            testId="part-form-sell-wholesale"
          />
        </>
      )}
    </FormSection>
  );
}

/**
 * Picks one of three: a note for an open price, a margin field for those who see costs, or else a
 * selling price field. The last also serves a margin part whose cost the member may not see.
 */
function PriceOfMode({ form, editing }: { form: FormOf<TypedPart>; editing: Editing }) {
  const t = useText();
  const format = useFormats();
  const currency = useWatch(shopCurrencyProvider);
  const { priceMode, buyPrice, marginBp, sellPrice } = form.values;
  if (priceMode === 'open') return <Note testId="part-form-open-hint">{t(texts.openPriceHint)}</Note>;
  if (asksForMargin(form.values, editing)) {
    // The resulting price is shown only when both values are numbers. With 100,000 bought and a
    // margin of 2500, it is worked out from 125,000, which askedPrice then adapts to the currency.
    const isKnown = typeof buyPrice === 'number' && typeof marginBp === 'number';
    return (
      <PercentField
        {...form.field('marginBp')}
        label={t(partFields.margin)}
        unitInLabel
        helper={
          isKnown
            ? t(texts.sellPriceIs, {
                amount: format.money(askedPrice(sellPriceFromMargin(buyPrice, marginBp), currency)),
              })
            : undefined
        }
        required
        testId="part-form-margin"
      />
    );
  }
  // The margin is worked out only for members who see costs, since together with the selling price
  // it would give the buying price away. An empty selling price counts as 0.
  const isFixed = priceMode === 'fixed' && editing.seesCosts && typeof buyPrice === 'number';
  const margin = isFixed ? partMarginBp(buyPrice, numberIn(sellPrice) ?? 0) : undefined;
  return (
    <AmountField
      {...form.field('sellPrice')}
      label={t(partFields.sellPrice)}
      unitInLabel
      helper={margin === undefined ? undefined : t(texts.marginIs, { percent: format.percent(margin) })}
      required
      testId="part-form-sell"
    />
  );
}
