/*
 * Lists the secondary details of a part below its photo, if it has one. useFactsOf returns pairs
 * of label and value in display order, with a falsy value where a detail does not apply, and
 * PartInfo renders the rest. The English label serves as the React key, so no two labels in the
 * list may be the same in English.
 */
import type { ReactNode } from 'react';
import { partQualities, partUnits } from '#core/codes/parts.ts';
import { useText } from '#core/l10n/language.ts';
import type { Text } from '#core/l10n/text.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { Fact, Facts } from '#core/ui/figures/facts.tsx';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { PartPhoto } from '../../components/part-photo.tsx';
import { compatibleModelLabel } from '../../data/catalogue/compatible-models.ts';
import { partMarginBp } from '../../data/catalogue/part-price.ts';
import type { PartSummary } from '../../data/catalogue/part-summary.ts';
import { partFields, universal } from '../../texts.ts';

/** Further details of a part. */
export function PartInfo({ part }: { part: PartSummary }) {
  const t = useText();
  return (
    <Section testId="part-info">
      {part.photoAttachmentId && (
        <PartPhoto id={part.photoAttachmentId} size={120} testId="part-detail-photo" />
      )}
      <Facts>
        {useFactsOf(part).map(
          ([label, value]) =>
            value && (
              <Fact key={label.en} label={t(label)}>
                {value}
              </Fact>
            ),
        )}
      </Facts>
    </Section>
  );
}

/** Details without a value are left out. */
function useFactsOf(part: PartSummary): readonly (readonly [Text, ReactNode])[] {
  // Calls hooks, so it has to run on every render. PartInfo calls it within its JSX but outside
  // any condition.
  const t = useText();
  const format = useFormats();
  const { barcode, quality, packQty, trackStock, location } = part;
  // With an open price there is no fixed amount to show, so the margin and both wholesale prices
  // are left out.
  const hasPrice = part.priceMode !== 'open';
  const margin = hasPrice ? partMarginBp(part.buyPrice, part.sellPrice) : undefined;
  // Gives false for an open price or a null amount, which hides the row. An amount of 0 still
  // gives an element and is shown.
  const price = (amount: number | null) => hasPrice && amount !== null && <MoneyText amount={amount} />;
  // Numbers are formatted before they are tested, so an alert threshold of 0 stays visible as
  // text. A pack of 1 is left out and a pack of 6 is shown. A part without compatible models joins
  // to an empty text and is therefore called universal.
  return [
    [partFields.barcode, barcode && <bdi dir="ltr">{barcode}</bdi>],
    [partFields.supplier, part.supplierName],
    [partFields.unit, t(partUnits.labels[part.unit])],
    [partFields.semiWholesale, price(part.sellPriceSemiWholesale)],
    [partFields.wholesale, price(part.sellPriceWholesale)],
    [partFields.quality, quality && t(partQualities.labels[quality])],
    [partFields.partBrand, part.brand],
    [partFields.packQty, packQty > 1 && format.quantity(packQty)],
    [partFields.margin, margin !== undefined && format.percent(margin, { decimals: 1 })],
    [partFields.alertThreshold, trackStock && format.quantity(part.alertThreshold)],
    [partFields.location, trackStock && location],
    [partFields.compatibleWith, part.compatibleModels.map(compatibleModelLabel).join(', ') || t(universal)],
  ];
}
