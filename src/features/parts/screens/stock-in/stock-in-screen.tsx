/*
 * Shows the delivery form as a page of its own, or a refusal to members who lack the rights. The
 * check sits in the outer component and the form in an inner one, so the form hook, with its
 * draft, starts just for those who may use it.
 */
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useWatch } from '#core/providers/react.tsx';
import { AccessDeniedView } from '#core/ui/feedback/access-denied-view.tsx';
import { FormPage } from '#core/ui/form/form-page.tsx';
import { Page } from '#core/ui/page/page.tsx';
import { partSuppliersProvider } from '../../data/catalogue/part-options.ts';
import { stockIn } from '../../texts.ts';
import { DeliveryFields } from './delivery-fields.tsx';
import * as texts from './texts.ts';
import { useDeliveryForm } from './use-delivery-form.ts';

/** The page to record a delivery. It works without a connection. */
export function StockInScreen() {
  const t = useText();
  const permissions = useWatch(currentPermissionsProvider);
  // Both rights are needed, since the form shows and records buying prices.
  if (permissions.has('parts.manage') && permissions.has('parts.view_buy_price')) return <Delivery />;
  return (
    <Page title={t(stockIn)}>
      <AccessDeniedView message={t(texts.noAccess)} testId="stock-in-forbidden" />
    </Page>
  );
}

// Names the supplier list, which the delivery fields watch.
StockInScreen.reads = () => [partSuppliersProvider];

function Delivery() {
  const t = useText();
  // No first part is given, so the form begins empty unless a kept draft is restored. The same pop
  // leaves the page after saving and after cancelling.
  const { form, cancel } = useDeliveryForm(undefined, useNavigator().pop);
  return (
    <FormPage
      title={t(stockIn)}
      form={form}
      onCancel={cancel}
      saveLabel={t(texts.recordStockIn)}
      saveIntent="positive"
      testIds={{ save: 'stock-in-submit', cancel: 'stock-in-cancel' }}
    >
      <DeliveryFields form={form} />
    </FormPage>
  );
}
