/*
 * Lists the quote versions for the devices of the current cycle, below a block with the live price
 * of each priced device. Devices, live prices and quotes come from separate sources and are
 * matched by device id. The section also offers two ways on: sending the quote to the customer,
 * and moving the repair back to inspection for a new version.
 */
import { mdiFileDocumentPlusOutline, mdiSend } from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { isClosedStatus } from '#core/codes/cases.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import { openCaseMessage } from '#features/messages/index.ts';
import { pricedDevices } from '../../../data/bill/compare-prices.ts';
import { type CaseDetail, devicesOfCurrentCycle } from '../../../data/detail/case-detail.ts';
import { caseDeviceName } from '../../../data/detail/case-device.ts';
import { caseLivePricesProvider } from '../../../data/detail/live-prices.ts';
import { awaitedOffers, caseQuotesProvider } from '../../../data/detail/quote-versions.ts';
import { caseMovesProvider } from '../../../data/workflow/case-moves.ts';
import { moveCase } from '../../moves/move-case.tsx';
import { PriceBlock } from './price-block.tsx';
import * as texts from './texts.ts';

/** The prices that were offered for each device, with the customer's answers. */
export function QuoteSection({ detail }: { detail: CaseDetail }) {
  const t = useText();
  const container = useContainer();
  const moves = useWatch(caseMovesProvider);
  const { summary } = detail;
  const devices = devicesOfCurrentCycle(detail);
  const prices = useWatch(caseLivePricesProvider(summary.id)).data;
  // Serves both as the filter for the current cycle and as the source of the row labels.
  const names = new Map(devices.map((device) => [device.id, caseDeviceName(device)]));
  const quotes = useWatch(caseQuotesProvider(summary.id)).data;
  // Quotes for devices outside the current cycle are dropped. While the quotes load this is an
  // empty list too, so the text for no versions also checks that quotes is there.
  const versions = quotes?.filter(({ caseItemId }) => names.has(caseItemId)) ?? [];
  const awaited = awaitedOffers(devices, versions);
  // A pending repair gets its first price with the diagnosis.
  const mayRequote = summary.status !== 'pending' && moves.allows(summary.status, 'inspected');
  // Sending needs a phone number and at least one offer that still awaits an answer, besides the
  // right to edit an open repair that is not a demo.
  const maySend =
    useWatch(currentPermissionsProvider).has('cases.edit') &&
    !isClosedStatus(summary.status) &&
    !summary.demo &&
    summary.customerPhone !== null &&
    awaited.length > 0;
  return (
    <Section
      title={t(texts.quote)}
      end={
        maySend && (
          <IntentButton
            label={t(texts.send)}
            icon={mdiSend}
            intent="communicate"
            variant="outline"
            size="m"
            onPress={() => openCaseMessage(container, summary.id, 'quote_ready')}
            leadsOn
            testId="case-quote-send"
          />
        )
      }
      action={
        mayRequote && {
          label: t(texts.newVersion),
          icon: mdiFileDocumentPlusOutline,
          // A new version starts as a change of status, so it goes through the same move as other
          // changes and not through a direct write of a quote.
          onPress: () => moveCase(container, summary, 'inspected'),
          testId: 'case-requote',
        }
      }
      testId="case-quotes"
    >
      {pricedDevices(devices, prices).map(({ device, price }) => (
        <PriceBlock key={device.id} repair={summary} device={device} price={price} />
      ))}
      <Section empty={quotes && versions.length === 0 && t(texts.noVersions)}>
        {versions.map(({ id, caseItemId, version, amount, status }) => {
          const isAnswered = status === 'accepted' || status === 'refused';
          // An unanswered version that is no longer awaited is past: it gets a dash and its amount
          // is struck through. An answered one keeps its answer and a plain amount, however old it
          // is.
          const isPast = !isAnswered && !awaited.includes(id);
          // Other statuses share one text, so a new status would read as awaiting a decision
          // unless it is handled here.
          const answer = isAnswered ? status : 'awaited';
          const price = <MoneyText amount={amount} />;
          return (
            <SectionRow
              key={id}
              start={`v${version}`}
              label={<bdi>{names.get(caseItemId)}</bdi>}
              detail={isPast ? '—' : t(texts.answers[answer])}
              end={isPast ? <s>{price}</s> : price}
              testId={`case-quote-${id}`}
            />
          );
        })}
      </Section>
    </Section>
  );
}
