/*
 * Lays out the figures of a session that were worked out elsewhere: the cash lines first, then
 * notes on stamp duty and late cash, then the other payment methods. Expected cash is taken from
 * totals as it is; the one figure added up here is the sum over all methods. Cash out arrives as a
 * positive amount and is negated for its line. Notes and the inner section appear only if they
 * have something to tell.
 */
import { paymentMethods } from '#core/codes/payments.ts';
import { nameOfCode } from '#core/data/codes.ts';
import { sumOf } from '#core/data/group-by.ts';
import { cashOutSummary } from '#core/l10n/counts/cash-register.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { Totals } from '#core/ui/figures/totals.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import type { CashSessionTotals } from '../../../data/sessions/cash-session-totals.ts';
import * as texts from './texts.ts';

/** The totals of a session: the cash that should be in the drawer, and payments by other methods. */
export function SessionTotals({ totals }: { totals: CashSessionTotals }) {
  const t = useText();
  const format = useFormats();
  // Pairs of method code and amount, with cash among them if it has an entry. The line for all
  // methods adds up every pair: 3000 in cash and 1500 by another method give 4500. Stamp duty is
  // not in that sum, which is what the stamp duty note explains.
  const received = Object.entries(totals.totalsByMethod);
  // Cash has its own lines above, so repeating it here would invite counting it twice. If nothing
  // is left, the inner section is not drawn.
  const others = received.filter(([method]) => method !== 'cash');
  return (
    <Section title={t(texts.daySummary)} testId="cash-summary">
      <Stack>
        <Totals
          totals={[
            { label: t(texts.openingFloat), amount: totals.openingFloat, testId: 'cash-opening-float' },
            { label: t(texts.cashReceived), amount: totals.cashIn, testId: 'cash-in' },
            {
              label: t(cashOutSummary, { count: totals.cashExpenseCount }),
              amount: -totals.cashOut,
              testId: 'cash-out-total',
            },
            { label: t(texts.expectedCash), amount: totals.expectedCash, sum: true, testId: 'cash-expected' },
            {
              label: t(texts.receivedByAll),
              amount: sumOf(received, ([, amount]) => amount),
              testId: 'cash-all-methods',
            },
          ]}
        />
        {totals.stampDutyTotal > 0 && (
          <Note size="m" testId="cash-stamp-duty">
            {t(texts.stampDutyIncluded, { amount: isolate(format.money(totals.stampDutyTotal)) })}
          </Note>
        )}
        {totals.lateCash !== 0 && (
          <Note tone="warning" size="m" testId="cash-late-counted">
            {t(texts.lateCashCounted, { amount: isolate(format.money(totals.lateCash)) })}
          </Note>
        )}
        {others.length > 0 && (
          <Section title={t(texts.otherMethods)} testId="cash-other-methods">
            <Totals
              totals={others.map(([method, amount]) => ({
                label: nameOfCode(t, paymentMethods, method),
                amount,
              }))}
            />
          </Section>
        )}
      </Stack>
    </Section>
  );
}
