/*
 * Shows the agreed and the actual price of one device, with a warning if the price has overrun.
 * Whether it has, and by how much, is already decided in the price it receives; nothing is
 * calculated here.
 */
import { useText } from '#core/l10n/language.ts';
import { Fact, Facts } from '#core/ui/figures/facts.tsx';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import type { DeviceLivePrice } from '../../../data/bill/live-price.ts';
import type { CaseSummary } from '../../../data/case-summary.ts';
import { type CaseDevice, caseDeviceName } from '../../../data/detail/case-device.ts';
import { prices } from '../texts.ts';
import { OverrunBanner } from './overrun-banner.tsx';

interface PriceBlockProps {
  repair: CaseSummary;
  device: CaseDevice;
  price: DeviceLivePrice;
}

export function PriceBlock({ repair, device, price }: PriceBlockProps) {
  const t = useText();
  // A null agreed price leaves out its fact, but an agreed price of 0 is shown.
  const { agreed, total, isOverrun, overrunPercent } = price;
  // Prefix of the test ids in this block: index 2 gives case-price-2, case-price-2-actual and
  // case-price-2-overrun.
  const key = `case-price-${device.itemIndex}`;
  return (
    <Section
      title={caseDeviceName(device)}
      facts={
        <Facts>
          {agreed !== null && (
            <Fact label={t(prices.agreed)}>
              <MoneyText amount={agreed} />
            </Fact>
          )}
          <Fact label={t(prices.actual)} testId={`${key}-actual`}>
            <MoneyText amount={total} />
          </Fact>
        </Facts>
      }
      testId={key}
    >
      {isOverrun && (
        <OverrunBanner repair={repair} percent={overrunPercent} tone="danger" testId={`${key}-overrun`} />
      )}
    </Section>
  );
}
