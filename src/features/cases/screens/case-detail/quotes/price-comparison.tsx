/*
 * Compares the agreed total of a repair with its actual one, and shows the difference if the
 * actual is higher. Whether the excess deserves a warning is decided beforehand and arrives as
 * isOverrun, so a difference can appear without a banner.
 */
import { isClosedStatus } from '#core/codes/cases.ts';
import { useText } from '#core/l10n/language.ts';
import { mulDiv } from '#core/money/mul-div.ts';
import { Totals } from '#core/ui/figures/totals.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import type { ComparedPrices } from '../../../data/bill/compare-prices.ts';
import type { CaseSummary } from '../../../data/case-summary.ts';
import { difference } from '../../moves/requote/texts.ts';
import * as texts from '../texts.ts';
import { OverrunBanner } from './overrun-banner.tsx';

interface PriceComparisonProps {
  repair: CaseSummary;
  prices: ComparedPrices;
}

/** The agreed price of the whole repair beside its current one. */
export function PriceComparison({ repair, prices: { agreed, actual, isOverrun } }: PriceComparisonProps) {
  // With 200 agreed and 250 actual, the difference is 50 and the banner gets 50 * 100 / 200 = 25
  // percent. An agreed price of 0 would mean dividing by zero, so the percentage is then undefined
  // and the banner uses its text for a free price. A closed repair gets no banner.
  const t = useText();
  return (
    <Section testId="case-totals-compare">
      <Stack>
        <Totals
          totals={[
            { label: t(texts.prices.agreed), amount: agreed, testId: 'case-totals-agreed' },
            {
              label: t(texts.prices.actual),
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
        {repair.status === 'in_progress' && <Note>{t(texts.prices.fixedOnceCompleted)}</Note>}
        {isOverrun && !isClosedStatus(repair.status) && (
          <OverrunBanner
            repair={repair}
            percent={agreed === 0 ? undefined : mulDiv(actual - agreed, 100, agreed)}
            tone="warning"
            testId="case-totals-overrun"
          />
        )}
      </Stack>
    </Section>
  );
}
