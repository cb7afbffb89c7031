/*
 * Shows one customer's page, loaded through a provider that is chosen by the customer id. Until
 * the profile is there, a plain page hands loading, failure and a missing record to NoDataView.
 * Once there is data, an inner component lays out the facts, badges, actions, side cards and tabs.
 * The repairs, payments, contacts and devices tabs receive only the id, while documents and notes
 * work from the profile already loaded.
 */
import { mdiAccountOffOutline } from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { customerTypes } from '#core/codes/customers.ts';
import { useText } from '#core/l10n/language.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useWatch } from '#core/providers/react.tsx';
import { DetailLayout } from '#core/ui/detail/detail-layout.tsx';
import { NoDataView } from '#core/ui/feedback/no-data-view.tsx';
import { StateView } from '#core/ui/feedback/state-view.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Page } from '#core/ui/page/page.tsx';
import { CustomerPaymentsPanel } from '#features/payments/index.ts';
import { CustomerFlagBadges } from '../../components/customer-flag-badges.tsx';
import { type CustomerProfile, customerDetailProvider } from '../../data/customer-profile.ts';
import { customerMissing } from '../../data/require-customer.ts';
import { customersPath } from '../../paths.ts';
import { customers } from '../../texts.ts';
import { ContactCard } from './contact-card.tsx';
import { SummaryCard } from './summary-card.tsx';
import { ContactsTab } from './tabs/contacts-tab.tsx';
import { DevicesTab } from './tabs/devices-tab.tsx';
import { DocumentsTab } from './tabs/documents-tab.tsx';
import { NotesTab } from './tabs/notes-tab.tsx';
import { RepairsTab } from './tabs/repairs-tab.tsx';
import * as texts from './texts.ts';
import { useCustomerActions } from './use-customer-actions.ts';

/** The page of one customer, with their repairs, payments and contacts. */
export function CustomerDetailScreen({ customerId }: { customerId: string }) {
  const t = useText();
  const { data } = useWatch(customerDetailProvider(customerId));
  // Only the presence of data is tested here. Whatever else the watched value reports, a profile
  // that has arrived is drawn.
  if (data) return <Customer customer={data} />;
  return (
    <Page title={t(texts.customer)}>
      <NoDataView
        of={customerDetailProvider(customerId)}
        skeleton={{ variant: 'detail', count: 3 }}
        failed={{ detail: t(texts.loadFailed), testId: 'customer-load-error' }}
        missing={
          <StateView icon={mdiAccountOffOutline} title={t(customerMissing)} testId="customer-not-found" />
        }
      />
    </Page>
  );
}

// Gives the providers for an id without rendering the component. Keep this list in step with the
// useWatch call in the body, which must use the same provider and the same id.
CustomerDetailScreen.reads = ({ customerId }: { customerId: string }) => [customerDetailProvider(customerId)];

/**
 * Kept apart from the loader because its hooks need a loaded profile. Below the early return in
 * the loader they would run on some renders and not on others, which React does not allow.
 */
function Customer({ customer }: { customer: CustomerProfile }) {
  const t = useText();
  const navigator = useNavigator();
  const { id, name, type, companyName, nif, isBlacklisted, blacklistReason, closedCasesCount } = customer;
  // Decides only whether the payments tab exists. The permissions are watched, so the tab comes or
  // goes when they change.
  const maySeeMoney = useWatch(currentPermissionsProvider).has('payments.view');
  // The order here is the order handed to the layout. The payments entry is spread from an array
  // of one or none, so without the permission there is no gap in the list. Each id also ends up in
  // a test id: `repairs` becomes `customer-tab-repairs`.
  const tabs = [
    { id: 'repairs', label: t(texts.repairs), content: <RepairsTab customerId={id} /> },
    ...(maySeeMoney
      ? [{ id: 'payments', label: t(texts.payments), content: <CustomerPaymentsPanel customerId={id} /> }]
      : []),
    { id: 'contacts', label: t(texts.contacts), content: <ContactsTab customerId={id} /> },
    { id: 'devices', label: t(texts.devices), content: <DevicesTab customerId={id} /> },
    { id: 'documents', label: t(texts.documents), content: <DocumentsTab customer={customer} /> },
    { id: 'notes', label: t(texts.notes), content: <NotesTab customer={customer} /> },
  ];
  // A closed count of 0 becomes undefined, so the badges get no number at all. The blacklist note
  // needs both the flag and a reason, and `bdi` keeps the direction of a typed reason from
  // disturbing the text around it. The spread calls a hook inside the JSX: it must run on every
  // render, so never put it behind a condition. It supplies `nextStep`, `actions` and `overflow`.
  return (
    <DetailLayout
      title={name}
      breadcrumbs={[{ label: t(customers), onPress: () => navigator.go(customersPath) }]}
      facts={[t(customerTypes.labels[type]), companyName, nif && t(texts.nif, { nif })]}
      chips={<CustomerFlagBadges customer={customer} loyalCount={closedCasesCount || undefined} />}
      headerFooter={
        isBlacklisted &&
        blacklistReason && (
          <Note tone="danger" size="m" testId="customer-blacklist-reason">
            <bdi>{blacklistReason}</bdi>
          </Note>
        )
      }
      {...useCustomerActions(customer)}
      side={
        <>
          <ContactCard customer={customer} />
          <SummaryCard customer={customer} />
        </>
      }
      tabs={tabs.map((tab) => ({ ...tab, testId: `customer-tab-${tab.id}` }))}
      testId="customer-detail"
    />
  );
}
