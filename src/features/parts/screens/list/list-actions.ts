/*
 * Works out which actions on the whole stock a member gets, from their permissions. It returns one
 * main action, a list of regular ones and a list for the overflow menu. The main one may be
 * undefined and the lists empty, so a member with no matching permission gets a valid but empty
 * result. Permissions are watched, so the actions follow when they change.
 */
import { mdiClipboardCheckOutline, mdiPlus, mdiTrayArrowDown, mdiTruckDeliveryOutline } from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import type { PageAction } from '#core/ui/page/page-action.ts';
import { newPartPath, stockCountPath } from '../../paths.ts';
import { inventoryCount, newPart, returnToSupplier, stockIn } from '../../texts.ts';
import { askForDelivery } from '../stock-in/stock-in-dialog.tsx';
import { askForSupplierReturn } from '../supplier-return/supplier-return-dialog.tsx';

/** The actions that this member has on the whole stock. */
export function useListActions() {
  const t = useText();
  const container = useContainer();
  const navigator = useNavigator();
  const permissions = useWatch(currentPermissionsProvider);
  const mayManage = permissions.has('parts.manage');
  const mayAdjust = permissions.has('stock.adjust');

  const primary: PageAction | undefined = mayManage
    ? {
        label: t(newPart),
        icon: mdiPlus,
        onPress: () => void navigator.push(newPartPath),
        testId: 'part-new',
      }
    : undefined;
  const actions: PageAction[] = [];
  // Taking in a delivery also needs the right to see buying prices, not just to manage parts.
  if (mayManage && permissions.has('parts.view_buy_price')) {
    actions.push({
      label: t(stockIn),
      icon: mdiTrayArrowDown,
      pinned: true,
      onPress: () => askForDelivery(container),
      testId: 'stock-in-open',
    });
  }
  // Counting needs only the right to adjust stock, so a member who may not manage parts can have
  // it.
  if (mayAdjust) {
    actions.push({
      label: t(inventoryCount),
      icon: mdiClipboardCheckOutline,
      onPress: () => void navigator.push(stockCountPath),
      testId: 'count-open',
    });
  }
  const overflow: PageAction[] = [];
  // A return to the supplier needs both rights. Either one alone does not show it.
  if (mayManage && mayAdjust) {
    overflow.push({
      label: t(returnToSupplier),
      icon: mdiTruckDeliveryOutline,
      onPress: () => askForSupplierReturn(container),
      testId: 'supplier-return-open',
    });
  }
  return { primary, actions, overflow };
}
