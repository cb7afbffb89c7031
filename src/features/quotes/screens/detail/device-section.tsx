/*
 * Renders one device of a quote as a section that reads from top to bottom like a calculation:
 * what the device is and needs, its labour, its lines and then its discount, with the subtotal in
 * the heading. Rows whose value is empty or zero are left out, except the reported problem.
 */
import { useText } from '#core/l10n/language.ts';
import type { Currency } from '#core/money/currency.ts';
import { shownDiscount } from '#core/money/discount.ts';
import { LabelValueRow } from '#core/ui/figures/label-value-row.tsx';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import type { QuoteItem } from '../../data/read/quote-detail.ts';
import { deviceType, labour, proposedRepair, reportedProblem } from '../../texts.ts';
import { QuoteLines } from './quote-lines.tsx';
import { discount } from './texts.ts';

/** One device of a quote, with its labour and lines. */
export function DeviceSection({ device, currency }: { device: QuoteItem; currency: Currency }) {
  const t = useText();
  const { id, itemIndex, brand, model, category, laborPrice, discountAmount, discountReason } = device;
  // The kind is shown in one place: in the heading if there is no make, otherwise in a row of its
  // own.
  const kind = category && t(category);
  // Blank parts are dropped, so a brand of " Acme " with a null model gives "Acme" without a
  // trailing space.
  const make = [brand?.trim(), model?.trim()].filter(Boolean).join(' ');
  // The discount row passes a negated amount through this helper, so a discount of 50 is shown as
  // -50.
  const money = (amount: number) => <MoneyText amount={amount} currency={currency} />;
  return (
    <Section
      title={`${itemIndex}. ${make || (kind ?? '')}`}
      end={<strong>{money(device.subtotal)}</strong>}
      testId={`quote-item-${id}`}
    >
      {make && kind && <LabelValueRow label={t(deviceType)} value={kind} />}
      <LabelValueRow label={t(reportedProblem)} value={device.reportedProblem} />
      {device.proposedRepair && <LabelValueRow label={t(proposedRepair)} value={device.proposedRepair} />}
      {laborPrice > 0 && <SectionRow label={t(labour)} end={money(laborPrice)} />}
      <QuoteLines lines={device.lines} currency={currency} />
      {discountAmount > 0 && (
        <SectionRow
          label={t(discount)}
          detail={discountReason}
          end={money(-shownDiscount(device, currency))}
        />
      )}
    </Section>
  );
}
