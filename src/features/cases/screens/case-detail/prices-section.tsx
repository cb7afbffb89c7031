/*
 * Shows the money side of a repair in one section: the estimate, the extra fees with their total,
 * and the comparison of agreed and current prices. The repair's detail supplies the estimate and
 * the fees, while the current prices come from a provider of their own and may arrive later.
 * Permissions and status decide which edit buttons appear, and the section is left out if it would
 * have neither content nor a button.
 */
import { mdiPencilOutline } from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { caseFeeTypes, isClosedStatus } from '#core/codes/cases.ts';
import { sumOf } from '#core/data/group-by.ts';
import { joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { IconButton } from '#core/ui/actions/icon-button.tsx';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import { Totals } from '#core/ui/figures/totals.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import { comparePrices } from '../../data/bill/compare-prices.ts';
import { type CaseDetail, devicesOfCurrentCycle, isNothingRepaired } from '../../data/detail/case-detail.ts';
import { caseLivePricesProvider } from '../../data/detail/live-prices.ts';
import { awaitsAnswer } from '../../data/workflow/case-transitions.ts';
import { openEditEstimate } from '../edits/edit-estimate.tsx';
import { openEditFees } from '../edits/edit-fees.tsx';
import * as texts from '../edits/texts.ts';
import { PriceComparison } from './quotes/price-comparison.tsx';

/** The rough price from the intake, the fees, and the agreed price beside the current one. */
export function PricesSection({ detail }: { detail: CaseDetail }) {
  const t = useText();
  const container = useContainer();
  const permissions = useWatch(currentPermissionsProvider);
  const { summary, feeLines } = detail;
  const { status, estimatedPrice } = summary;
  // Editing an amount here takes both permissions; one of them alone gives no button.
  const maySetPrices = permissions.has('cases.set_price') && permissions.has('cases.edit');
  // The estimate can be edited while the status still awaits an answer, whereas fees stay editable
  // until the repair is closed.
  const mayEstimate = maySetPrices && awaitsAnswer(status);
  // When nothing was repaired, the fee lines keep their amounts but the total is 0. Fees of 500
  // and 300 are then listed as such, with a note and a total of 0 instead of 800.
  const areFree = isNothingRepaired(detail);
  const mayEditFees = maySetPrices && !isClosedStatus(status);
  // The live prices are undefined until they have loaded, so comparePrices has to cope with that.
  // A falsy result hides the comparison.
  const compared = comparePrices(
    devicesOfCurrentCycle(detail),
    useWatch(caseLivePricesProvider(summary.id)).data,
  );
  // An estimate of 0 is a real estimate; only null counts as none.
  const isEmpty = estimatedPrice === null && feeLines.length === 0;
  // This return must stay below the hooks above, including the useWatch inside the call of
  // comparePrices, because React needs the same hooks on each render.
  if (isEmpty && !mayEstimate && !mayEditFees && !compared) return null;
  return (
    <Section title={t(texts.price)} testId="case-pricing">
      <SectionRow
        label={t(texts.estimatedPrice)}
        detail={estimatedPrice === null && t(texts.noEstimate)}
        end={
          <>
            {estimatedPrice !== null && <MoneyText amount={estimatedPrice} testId="case-estimate" />}
            {mayEstimate && (
              <EditButton
                label={t(texts.estimateTitle)}
                onPress={() => openEditEstimate(container, summary)}
                testId="case-estimate-edit"
              />
            )}
          </>
        }
      />
      <SectionRow
        label={t(texts.extraFees)}
        detail={feeLines.length === 0 && t(texts.noFees)}
        end={
          mayEditFees && (
            <EditButton
              label={t(texts.feesTitle)}
              onPress={() => openEditFees(container, detail)}
              testId="case-fees-edit"
            />
          )
        }
      />
      {feeLines.map(({ id, type, label, amount }) => (
        <SectionRow
          key={id}
          label={joinFacts([t(caseFeeTypes.labels[type]), label])}
          end={<MoneyText amount={amount} />}
          testId={`case-fee-${id}`}
        />
      ))}
      {feeLines.length > 0 && (
        <>
          {areFree && <Note>{t(texts.feesNotDue)}</Note>}
          <Totals
            totals={[
              {
                label: t(texts.feesTotal),
                amount: areFree ? 0 : sumOf(feeLines, ({ amount }) => amount),
                sum: true,
              },
            ]}
            testId="case-fees-total"
          />
        </>
      )}
      {compared && <PriceComparison repair={summary} prices={compared} />}
    </Section>
  );
}

/**
 * The fixed props come after the spread, so the edit buttons of this section share one look
 * whatever the caller passes.
 */
function EditButton(props: { label: string; onPress: () => unknown; testId: string }) {
  return <IconButton {...props} icon={mdiPencilOutline} size="m" intent="primary" />;
}
