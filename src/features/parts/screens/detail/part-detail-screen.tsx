/*
 * Loads one part by its id and lays it out with its figures, details, actions and three tabs.
 * PartDetailScreen deals with a part that is loading, failed or missing, so Part can rely on
 * having one. The actions come from a list shared with other code and are picked by name for each
 * place in the layout. The part is watched, so new data flows down to the header, the side panel
 * and the action buttons alike.
 */
import { mdiPackageVariantClosed } from '@mdi/js';
import { reservedCount } from '#core/l10n/counts/parts.ts';
import { useText } from '#core/l10n/language.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useWatch } from '#core/providers/react.tsx';
import { useRecordActions } from '#core/ui/actions/record-actions.ts';
import { DetailLayout } from '#core/ui/detail/detail-layout.tsx';
import { NoDataView } from '#core/ui/feedback/no-data-view.tsx';
import { StateView } from '#core/ui/feedback/state-view.tsx';
import { Page } from '#core/ui/page/page.tsx';
import { InactiveBadge } from '../../components/part-name.tsx';
import { StockLevelBadge } from '../../components/stock-level-badge.tsx';
import { partDetailProvider } from '../../data/catalogue/part-detail.ts';
import type { PartSummary } from '../../data/catalogue/part-summary.ts';
import { stockLevelOf } from '../../data/stock/stock-level.ts';
import { partsPath } from '../../paths.ts';
import { partNotLoaded, partsAndStock } from '../../texts.ts';
import { partActions } from '../actions/part-actions.ts';
import { MovementsTab } from './movements-tab.tsx';
import { PartFigures } from './part-figures.tsx';
import { PartInfo } from './part-info.tsx';
import { StatisticsTab } from './statistics-tab.tsx';
import * as texts from './texts.ts';
import { UsageTab } from './usage-tab.tsx';

export function PartDetailScreen({ id }: { id: string }) {
  const t = useText();
  // Only the data is checked and not the status, so a part that is available is shown whatever
  // state the provider is in.
  const part = useWatch(partDetailProvider(id)).data;
  if (part) return <Part part={part} />;
  return (
    <Page title={t(texts.part)}>
      <NoDataView
        of={partDetailProvider(id)}
        skeleton={{ variant: 'detail', count: 3, testId: 'part-detail-loading' }}
        failed={{ detail: t(partNotLoaded), retryTestId: 'part-load-retry', testId: 'part-load-error' }}
        missing={
          <StateView icon={mdiPackageVariantClosed} title={t(partNotLoaded)} testId="part-not-found" />
        }
      />
    </Page>
  );
}

// Names the provider that the screen watches, for the same id. Keep the two in step when the
// screen starts to read something else.
PartDetailScreen.reads = ({ id }: { id: string }) => [partDetailProvider(id)];

function Part({ part }: { part: PartSummary }) {
  const t = useText();
  const navigator = useNavigator();
  // Each call to offer returns a list of the actions named in its second argument. The layout
  // takes a single next step, hence the [0], which gives undefined when editing is not offered.
  const offer = useRecordActions(partActions);
  const { id, sku, category, isActive, reservedQtyCache: reserved } = part;
  // May be empty, and then no stock badge is shown.
  const level = stockLevelOf(part);
  // An empty fragment is still truthy, so the chips are built only when there is a level or the
  // part is inactive; otherwise the layout gets a falsy value. In the facts, the comparison turns
  // a reserved quantity of 0 into false, so that no bare 0 can appear, while 3 gives the counted
  // phrase.
  return (
    <DetailLayout
      title={part.name}
      breadcrumbs={[{ label: t(partsAndStock), onPress: () => navigator.go(partsPath) }]}
      chips={
        (level || !isActive) && (
          <>
            {level && <StockLevelBadge level={level} />}
            {!isActive && <InactiveBadge testId="part-inactive" />}
          </>
        )
      }
      facts={[sku, category && t(category), reserved > 0 && t(reservedCount, { count: reserved })]}
      headerFooter={<PartFigures part={part} />}
      nextStep={offer(part, { edit: 'part-edit' })[0]}
      actions={offer(part, { label: 'part-label', adjust: { testId: 'part-adjust', pinned: true } })}
      overflow={offer(part, { returnToSupplier: 'part-return' })}
      side={<PartInfo part={part} />}
      tabs={[
        {
          id: 'movements',
          label: t(texts.tabs.movements),
          content: <MovementsTab partId={id} />,
          testId: 'part-tab-movements',
        },
        {
          id: 'usage',
          label: t(texts.tabs.usage),
          content: <UsageTab partId={id} />,
          testId: 'part-tab-usage',
        },
        {
          id: 'statistics',
          label: t(texts.tabs.statistics),
          content: <StatisticsTab partId={id} />,
          testId: 'part-tab-stats',
        },
      ]}
      testId="part-detail"
    />
  );
}
