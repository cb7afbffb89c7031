/*
 * Opens a panel with other repairs of the same devices and of the same customer. Both lists are
 * the same component with a different relation, and each loads, pages and fails on its own. A list
 * begins with a first portion and asks its provider for a higher limit to show more. Pressing a
 * repair closes the panel and goes to that repair.
 */
import { joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import type { Container } from '#core/providers/index.ts';
import { useWatch } from '#core/providers/react.tsx';
import { NoDataView } from '#core/ui/feedback/no-data-view.tsx';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { SectionRow } from '#core/ui/layout/section-row.tsx';
import { Row, Stack } from '#core/ui/layout/stack.tsx';
import { Rest } from '#core/ui/list/rest.tsx';
import { usePortion } from '#core/ui/list/use-portion.ts';
import { ModalScaffold } from '#core/ui/modal/modal-scaffold.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { CaseReference } from '../../../components/case-reference.tsx';
import { CaseStatusBadge } from '../../../components/case-status-badge.tsx';
import type { CaseSummary } from '../../../data/case-summary.ts';
import { relatedCasesProvider } from '../../../data/lookup/related-cases.ts';
import { casePath } from '../../../paths.ts';
import { history } from '../texts.ts';
import * as texts from './texts.ts';

/** Shows other repairs of the same devices and of the same customer. */
export const showRelatedCases = (container: Container, caseId: string) =>
  showModal(container, <RelatedCasesPanel caseId={caseId} />, { sidePanelOnWide: true });

function RelatedCasesPanel({ caseId }: { caseId: string }) {
  const t = useText();
  return (
    <ModalScaffold title={t(history)}>
      <Stack gap={4} testId="case-history-panel">
        <Others caseId={caseId} of="device" />
        <Others caseId={caseId} of="customer" />
      </Stack>
    </ModalScaffold>
  );
}

/** How many of each are shown at first. */
const FIRST = 50;

/**
 * One list of the panel; the relation picks both the query and the words.
 */
function Others({ caseId, of }: { caseId: string; of: 'device' | 'customer' }) {
  const t = useText();
  // A function of the limit, so that usePortion can ask for a longer list with the same repair and
  // relation.
  const provider = (limit: number) => relatedCasesProvider({ caseId, of, limit });
  // Tells an empty device list apart: without a serial there was nothing to match, with one there
  // was no match. It is undefined while loading, which does no harm because the text is shown only
  // once the count is 0.
  const hasSerial = useWatch(provider(FIRST)).data?.hasSerial;
  const repairs = usePortion(FIRST, provider);
  // The words for both relations are built and one is picked, so hasSerial has no effect on the
  // customer's list.
  const words = {
    device: { title: texts.thisDevice, none: hasSerial ? texts.noOtherOfDevice : texts.noSerial },
    customer: { title: texts.thisCustomer, none: texts.noOtherOfCustomer },
  }[of];
  return (
    <Section
      title={t(words.title)}
      empty={repairs.count === 0 && t(words.none)}
      testId={`case-history-${of}`}
    >
      {repairs.data ? (
        repairs.data.map((repair) => <RelatedCase key={repair.id} repair={repair} />)
      ) : (
        <NoDataView
          of={provider(FIRST)}
          skeleton={{ variant: 'list', count: 2 }}
          failed={{ title: t(texts.notLoaded), compact: true, retryTestId: 'case-history-retry' }}
        />
      )}
      <Rest of={repairs} />
    </Section>
  );
}

function RelatedCase({ repair }: { repair: CaseSummary }) {
  const format = useFormats();
  const navigator = useNavigator();
  const close = useClose();
  // A closed repair is dated by its closing, an open one by its receipt.
  const { id, status, closedAt, receivedAt, device, problem, billedTotal } = repair;
  // The panel is closed before the navigation, so that it does not stay over the repair that
  // opens. The result of the push is not awaited.
  function open() {
    close();
    void navigator.push(casePath(id));
  }
  return (
    <SectionRow
      label={
        <Row>
          <CaseReference repair={repair} />
          <CaseStatusBadge status={status} />
        </Row>
      }
      detail={joinFacts([format.date(closedAt ?? receivedAt), device, problem])}
      end={<MoneyText amount={billedTotal} />}
      onPress={open}
      testId={`case-history-row-${id}`}
    />
  );
}
