/*
 * Shows one sale in three settings: a dialog, a pane beside the list and a page of its own. All
 * three take their title, content and buttons from `useSale`, so they differ just in the frame
 * around them. `useSale` watches the sale by its id and passes it to `useSaleActions`, which
 * decides what can be done with it; without a sale, the content is a view for loading, failure or
 * a missing sale.
 */
import { mdiReceiptTextOutline } from '@mdi/js';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import type { Container } from '#core/providers/index.ts';
import { useWatch } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { SidePane } from '#core/ui/detail/side-pane.tsx';
import { NoDataView } from '#core/ui/feedback/no-data-view.tsx';
import { StateView } from '#core/ui/feedback/state-view.tsx';
import { Row } from '#core/ui/layout/stack.tsx';
import { ModalScaffold } from '#core/ui/modal/modal-scaffold.tsx';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { Page } from '#core/ui/page/page.tsx';
import { usePaperScanner } from '#features/cases/index.ts';
import { saleDetailProvider } from '../../../data/history/sale-detail.ts';
import { salesHistory, salesNotLoaded } from '../../../texts.ts';
import { SaleView } from './sale-view.tsx';
import { notFound } from './texts.ts';
import { useSaleActions } from './use-sale-actions.ts';

/** Opens a sale above the page. */
export function openSale(container: Container, saleId: string): Promise<unknown> {
  // The promise comes from `showModal`; the sale is loaded inside the dialog, so opening it does
  // not wait for the data.
  return showModal(container, <SaleDialog saleId={saleId} />, { size: 's', sidePanelOnWide: true });
}

function SaleDialog({ saleId }: { saleId: string }) {
  const { title, content, collect, actions } = useSale(saleId);
  return (
    <ModalScaffold
      title={title}
      actions={actions.length > 0 && <Buttons collect={collect} actions={actions} />}
      showCancel={false}
      testIds={{ close: 'sale-close' }}
    >
      {content}
    </ModalScaffold>
  );
}

interface SaleBesideProps {
  saleId: string;
  onClose: () => void;
}

/** Shows a sale beside the list. */
export function SaleBeside({ saleId, onClose }: SaleBesideProps) {
  const { title, content, collect, actions } = useSale(saleId);
  return (
    <SidePane title={title} onClose={onClose} closeTestId="sale-close">
      {content}
      <Row>
        <Buttons collect={collect} actions={actions} />
      </Row>
    </SidePane>
  );
}

/** Shows a sale as a page of its own, for links from other features. */
export function SaleScreen({ saleId }: { saleId: string }) {
  // Called on the page alone; the dialog and the side pane do without it.
  usePaperScanner();
  // The page takes `collect` as its primary action, where the other two settings put it first in a
  // row of equal buttons.
  const { title, content, collect, actions } = useSale(saleId);
  return (
    <Page title={title} primary={collect} actions={actions} maxWidth={720}>
      {content}
    </Page>
  );
}

function Buttons({ collect, actions }: Pick<ReturnType<typeof useSale>, 'collect' | 'actions'>) {
  // `testId` doubles as the React key, so two actions of one sale must not share it. The spread
  // comes last, so an action that brings its own `variant` overrides the outline.
  return [...(collect ? [collect] : []), ...actions].map((action) => (
    <IntentButton key={action.testId} variant="outline" {...action} />
  ));
}

function useSale(saleId: string) {
  const t = useText();
  const sale = useWatch(saleDetailProvider(saleId)).data;
  // Runs even while `sale` is undefined, since a hook must not be skipped between renders.
  // `isTooLate` is taken out because the content needs it; the rest goes to the frames as it is.
  const { isTooLate, ...offered } = useSaleActions(sale);
  return {
    title: sale ? isolate(sale.number) : t(salesHistory),
    content: sale ? <SaleView sale={sale} isTooLate={isTooLate} /> : <NoSale saleId={saleId} />,
    ...offered,
  };
}

/**
 * Looks at the same provider as `useSale`, so it tells apart why there is no sale: the skeleton
 * while loading, an error, or a sale that was not found.
 */
function NoSale({ saleId }: { saleId: string }) {
  const t = useText();
  return (
    <NoDataView
      of={saleDetailProvider(saleId)}
      skeleton={{ variant: 'detail', count: 3, testId: 'sale-detail-loading' }}
      failed={{ detail: t(salesNotLoaded), testId: 'sale-detail-load-error' }}
      missing={<StateView icon={mdiReceiptTextOutline} title={t(notFound)} testId="sale-detail-not-found" />}
    />
  );
}
