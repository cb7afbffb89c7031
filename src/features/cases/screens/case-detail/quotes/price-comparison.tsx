import { useText } from '#core/l10n/language.ts';
import { mulDiv } from '#core/money/mul-div.ts';
import { useWatch } from '#core/providers/index.ts';
import { Totals } from '#core/ui/figures/totals.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { comparePrices } from '../../../data/bill/compare-prices.ts';
import { type CaseDetail, devicesOfCurrentCycle } from '../../../data/detail/case-detail.ts';
import { caseLivePricesProvider } from '../../../data/detail/live-prices.ts';
import { difference } from '../../moves/requote/texts.ts';
import { prices } from '../texts.ts';
import { OverrunBanner } from './overrun-banner.tsx';

/** What was agreed for the whole repair beside what it has come to, once something was. */
export function PriceComparison({ detail, untitled = false }: { detail: CaseDetail; untitled?: boolean }) {
  const t = useText();
  const { summary } = detail;
  const compared = comparePrices(
    devicesOfCurrentCycle(detail),
    useWatch(caseLivePricesProvider(summary.id)).data,
  );
  if (!compared) return null;
  const { agreed, actual, isOverrun } = compared;
  return (
    <Section title={untitled ? undefined : t(prices.title)} testId="case-totals-compare">
      <Totals
        totals={[
          { label: t(prices.agreed), amount: agreed, testId: 'case-totals-agreed' },
          {
            label: t(prices.actual),
            amount: actual,
            testId: 'case-totals-actual',
            tone: actual > agreed ? 'debt' : 'neutral',
          },
          actual > agreed && {
            label: t(difference),
            amount: actual - agreed,
            testId: 'case-totals-over',
            tone: 'debt',
          },
        ]}
      />
      {isOverrun && (
        <OverrunBanner
          repair={summary}
          percent={agreed === 0 ? undefined : mulDiv(actual - agreed, 100, agreed)}
          tone="warning"
          testId="case-totals-overrun"
        />
      )}
    </Section>
  );
}
