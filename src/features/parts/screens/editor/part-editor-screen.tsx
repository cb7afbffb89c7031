/*
 * Serves one route for both adding and editing a part, in layers: the outer component checks the
 * permission, the middle one loads the part when there is an id, and the inner one builds the
 * form. The form sections share one form object made by usePartForm. Being offline adds a warning
 * above the fields but does not hide them.
 */
import { mdiPackageVariantClosed } from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useWatch } from '#core/providers/react.tsx';
import { isOnlineProvider } from '#core/sync/sync-status.ts';
import { AccessDeniedView } from '#core/ui/feedback/access-denied-view.tsx';
import { Banner } from '#core/ui/feedback/banner.tsx';
import { NoDataView } from '#core/ui/feedback/no-data-view.tsx';
import { StateView } from '#core/ui/feedback/state-view.tsx';
import { FormPage } from '#core/ui/form/form-page.tsx';
import { Page } from '#core/ui/page/page.tsx';
import { partDetailProvider } from '../../data/catalogue/part-detail.ts';
import { partCategoriesProvider, partSuppliersProvider } from '../../data/catalogue/part-options.ts';
import type { PartSummary } from '../../data/catalogue/part-summary.ts';
import { needsConnection, newPart, partNotLoaded } from '../../texts.ts';
import { IdentityFields } from './identity-fields.tsx';
import { PriceFields } from './price-fields.tsx';
import { StockFields } from './stock-fields.tsx';
import { usePartForm } from './use-part-form.ts';

/** Adds a part to the catalogue or edits one. */
export function PartEditorScreen({ id }: { id?: string }) {
  const t = useText();
  const mayManage = useWatch(currentPermissionsProvider).has('parts.manage');
  // Each case is a component of its own, so the part is watched and the form is set up only for
  // users with the permission. An id that is undefined means a new part.
  if (mayManage) return id === undefined ? <PartEditor stored={undefined} /> : <StoredPartEditor id={id} />;
  return (
    <Page title={t(newPart)}>
      <AccessDeniedView testId="part-form-forbidden" />
    </Page>
  );
}

// Names the providers that IdentityFields watches for its category and supplier lists. They should
// stay in step with what that component reads.
PartEditorScreen.reads = () => [partCategoriesProvider, partSuppliersProvider];

function StoredPartEditor({ id }: { id: string }) {
  const t = useText();
  const part = useWatch(partDetailProvider(id)).data;
  // The form is mounted only once the part is there, so usePartForm gets the stored values on its
  // first render and never starts out as a form for a new part.
  if (part) return <PartEditor stored={part} />;
  // The title stays blank because the name is not known yet. A failed load can be retried, while a
  // part that does not exist gets its own view without a retry.
  return (
    <Page title="">
      <NoDataView
        of={partDetailProvider(id)}
        skeleton={{ variant: 'detail', count: 2, testId: 'part-form-loading' }}
        failed={{
          detail: t(partNotLoaded),
          retryTestId: 'part-form-load-retry',
          testId: 'part-form-load-error',
        }}
        missing={
          <StateView icon={mdiPackageVariantClosed} title={t(partNotLoaded)} testId="part-form-not-found" />
        }
      />
    </Page>
  );
}

function PartEditor({ stored }: { stored: PartSummary | undefined }) {
  const t = useText();
  const navigator = useNavigator();
  const isOnline = useWatch(isOnlineProvider);
  // Leaves the screen once the form is done and hands true to the navigator as the result.
  const { form, editing } = usePartForm({ stored, done: () => navigator.pop(true) });
  // The title follows the stored name, not the one being typed. StockFields is told that the part
  // is new exactly when nothing is stored.
  return (
    <FormPage
      title={stored?.name ?? t(newPart)}
      form={form}
      columns={2}
      testIds={{ save: 'part-form-submit', cancel: 'part-form-cancel' }}
      testId="part-form"
    >
      {!isOnline && <Banner tone="warning" message={t(needsConnection)} testId="part-form-offline" />}
      <IdentityFields form={form} stored={stored} />
      <PriceFields form={form} editing={editing} />
      <StockFields form={form} isNew={stored === undefined} />
    </FormPage>
  );
}
