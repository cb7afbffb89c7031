/*
 * Builds the context menu of a customer in the list. The hook collects the translator, container,
 * navigator and permissions while rendering, and hands back a plain function that an event handler
 * can call. That function makes the entries from the customer's state and the watched permissions,
 * drops those that don't apply, and shows the menu at the given position, if there is one.
 */
import { mdiAccountOutline, mdiMerge, mdiPhoneOutline, mdiPlus, mdiWhatsapp } from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { call, open } from '#core/l10n/messages.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { callPhone, openWhatsApp } from '#core/phone/contact.ts';
import { useContainer, useWatch } from '#core/providers/index.ts';
import type { MenuAction } from '#core/ui/menu/menu-action.ts';
import { showMenu } from '#core/ui/menu/show-menu.tsx';
import { newCaseOfPath } from '#features/cases/index.ts';
import type { CustomerSummary } from '../../data/customer-list.ts';
import { customerPath } from '../../paths.ts';
import { merge, newRepair } from '../../texts.ts';
import { mergeCustomer } from '../merge/merge-dialog.tsx';

/** What can be done with a customer from the list. */
export function useRowActions() {
  const t = useText();
  const container = useContainer();
  const navigator = useNavigator();
  // Watched rather than read once, so a change of permissions renders again and the next menu
  // follows it.
  const permissions = useWatch(currentPermissionsProvider);

  return function showActions(customer: CustomerSummary, at?: { x: number; y: number }): void {
    const { id, name, primaryPhone } = customer;
    // An anonymized customer gets no new repair and no merge. If the primary phone is null too,
    // opening the record is the one entry left.
    const isLive = customer.anonymizedAt === null;
    // Entries that don't apply stand as false, which keeps the menu's order visible in one list.
    // The filter below takes them out before showMenu gets them.
    const actions: (MenuAction | false | null)[] = [
      {
        label: t(open),
        icon: mdiAccountOutline,
        onPress: () => navigator.push(customerPath(id)),
        testId: 'customer-context-open',
      },
      isLive &&
        permissions.has('cases.create') && {
          label: t(newRepair),
          icon: mdiPlus,
          onPress: () => navigator.push(newCaseOfPath(id)),
          testId: 'customer-context-new-case',
        },
      primaryPhone !== null && {
        label: t(call),
        icon: mdiPhoneOutline,
        onPress: () => callPhone(container, primaryPhone),
        testId: 'customer-context-call',
      },
      primaryPhone !== null && {
        label: 'WhatsApp',
        icon: mdiWhatsapp,
        onPress: () => openWhatsApp(container, primaryPhone),
        testId: 'customer-context-whatsapp',
      },
      isLive &&
        permissions.has('customers.merge') && {
          label: t(merge),
          icon: mdiMerge,
          onPress: () => mergeCustomer(container, customer),
          testId: 'customer-context-merge',
        },
    ];
    showMenu(container, {
      title: name,
      actions: actions.filter((action) => action !== false && action !== null),
      at,
    });
  };
}
