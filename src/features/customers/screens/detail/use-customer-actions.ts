import {
  mdiAccountOffOutline,
  mdiCashPlus,
  mdiFileDocumentOutline,
  mdiMerge,
  mdiPencilOutline,
  mdiPhoneOutline,
  mdiPlus,
  mdiWhatsapp,
} from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { call, collectPayment } from '#core/l10n/messages.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { callPhone, openWhatsApp } from '#core/phone/contact.ts';
import { useContainer, useWatch } from '#core/providers/index.ts';
import { isOnlineProvider } from '#core/sync/sync-status.ts';
import { useFormFactor } from '#core/ui/layout/form-factor.ts';
import type { PageAction } from '#core/ui/page/page-action.ts';
import { statementTexts } from '#documents/customers/customer-statement.ts';
import { newCaseOfPath } from '#features/cases/index.ts';
import { takeCustomerPayment } from '#features/payments/index.ts';
import type { CustomerProfile } from '../../data/customer-profile.ts';
import { primaryPhoneOf, whatsappPhoneOf } from '../../data/customer-profile.ts';
import { customerPath, editCustomerPath } from '../../paths.ts';
import { merge, needsInternet, newRepair } from '../../texts.ts';
import { anonymiseCustomer } from '../anonymise/anonymise-dialog.tsx';
import { anonymise } from '../anonymise/texts.ts';
import { mergeCustomer } from '../merge/merge-dialog.tsx';
import { showStatement } from '../statement/statement-dialog.tsx';
import * as texts from './texts.ts';
import { useFlagActions } from './use-flag-actions.ts';

interface CustomerActions {
  nextStep?: PageAction | undefined;
  actions: readonly PageAction[];
  overflow: readonly PageAction[];
}

/** What the member may do with a customer. Of an anonymised one only the books are left. */
export function useCustomerActions(customer: CustomerProfile): CustomerActions {
  const t = useText();
  const container = useContainer();
  const navigator = useNavigator();
  const permissions = useWatch(currentPermissionsProvider);
  const isOnline = useWatch(isOnlineProvider);
  const isPhone = useFormFactor() === 'phone';
  const flagActions = useFlagActions(customer);
  const { id } = customer;
  const isLive = customer.anonymizedAt === null;
  const primaryPhone = primaryPhoneOf(customer)?.phone;
  const whatsappPhone = whatsappPhoneOf(customer)?.phone;
  /** What only the server can do says so while it is out of reach. */
  const online = (onPress: () => unknown) => (isOnline ? { onPress } : { tooltip: t(needsInternet) });

  async function mergeThis(): Promise<void> {
    const kept = await mergeCustomer(container, { ...customer, primaryPhone: primaryPhone ?? null });
    if (kept && kept !== id) navigator.replace(customerPath(kept));
  }

  const actions: (PageAction | false | undefined | '')[] = [
    isPhone &&
      primaryPhone && {
        label: t(call),
        icon: mdiPhoneOutline,
        intent: 'communicate',
        pinned: true,
        onPress: () => callPhone(container, primaryPhone),
        testId: 'customer-call',
      },
    isPhone &&
      whatsappPhone && {
        label: 'WhatsApp',
        icon: mdiWhatsapp,
        intent: 'communicate',
        pinned: true,
        onPress: () => openWhatsApp(container, whatsappPhone),
        testId: 'customer-whatsapp',
      },
    isLive &&
      permissions.has('payments.create') && {
        label: t(collectPayment),
        icon: mdiCashPlus,
        intent: 'positive',
        ...online(() => takeCustomerPayment(container, id)),
        testId: 'customer-collect',
      },
    permissions.has('customers.view') &&
      permissions.has('payments.view') && {
        label: t(statementTexts.title),
        icon: mdiFileDocumentOutline,
        intent: 'print',
        onPress: () => showStatement(container, customer),
        testId: 'customer-statement-open',
      },
    isLive &&
      permissions.has('customers.manage') && {
        label: t(texts.edit),
        icon: mdiPencilOutline,
        pinned: true,
        onPress: () => navigator.push(editCustomerPath(id)),
        testId: 'customer-edit',
      },
  ];
  const overflow: (PageAction | false)[] = [
    isLive &&
      permissions.has('customers.merge') && {
        label: t(merge),
        icon: mdiMerge,
        ...online(mergeThis),
        testId: 'customer-merge-open',
      },
    ...(isLive && permissions.has('customers.manage') ? flagActions : []),
    isLive &&
      permissions.has('customers.anonymize') && {
        label: t(anonymise),
        icon: mdiAccountOffOutline,
        intent: 'danger',
        ...online(() => anonymiseCustomer(container, customer)),
        testId: 'customer-anonymize-open',
      },
  ];
  return {
    nextStep:
      isLive && permissions.has('cases.create')
        ? {
            label: t(newRepair),
            icon: mdiPlus,
            onPress: () => navigator.push(newCaseOfPath(id)),
            testId: 'customer-new-case',
          }
        : undefined,
    actions: actions.filter((action) => action instanceof Object),
    overflow: overflow.filter((action) => action instanceof Object),
  };
}
