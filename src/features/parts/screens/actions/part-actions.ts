import {
  mdiEyeOffOutline,
  mdiPencilOutline,
  mdiPlusMinusVariant,
  mdiTagOutline,
  mdiTrayArrowDown,
} from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { edit } from '#core/l10n/messages.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useContainer, useWatch } from '#core/providers/index.ts';
import type { MenuAction } from '#core/ui/menu/menu-action.ts';
import { showMenu } from '#core/ui/menu/show-menu.tsx';
import type { PartSummary } from '../../data/catalogue/part-summary.ts';
import { editPartPath } from '../../paths.ts';
import { adjustStock, deactivate, printLabels, stockIn } from '../../texts.ts';
import { askForAdjustment } from '../adjust/adjust-stock-dialog.tsx';
import { printPartLabels } from '../labels/print-part-labels.ts';
import { askForDelivery } from '../stock-in/stock-in-dialog.tsx';
import { deactivatePart } from './deactivate-part.ts';

/** Offers what this member can do with a part from a list. */
export function usePartActions() {
  const t = useText();
  const container = useContainer();
  const navigator = useNavigator();
  const permissions = useWatch(currentPermissionsProvider);

  return (part: PartSummary, at?: { x: number; y: number }) => {
    const actions: (MenuAction | false)[] = [
      part.trackStock &&
        permissions.has('parts.manage') &&
        permissions.has('parts.view_buy_price') && {
          label: t(stockIn),
          icon: mdiTrayArrowDown,
          onPress: () => askForDelivery(container, part),
          testId: 'part-row-stockIn',
        },
      {
        label: t(printLabels),
        icon: mdiTagOutline,
        onPress: () => printPartLabels(container, [part]),
        testId: 'part-row-label',
      },
      part.trackStock &&
        permissions.has('stock.adjust') && {
          label: t(adjustStock),
          icon: mdiPlusMinusVariant,
          onPress: () => askForAdjustment(container, part),
          testId: 'part-row-adjust',
        },
      permissions.has('parts.manage') && {
        label: t(edit),
        icon: mdiPencilOutline,
        onPress: () => void navigator.push(editPartPath(part.id)),
        testId: 'part-row-edit',
      },
      part.isActive &&
        permissions.has('parts.manage') && {
          label: t(deactivate),
          icon: mdiEyeOffOutline,
          onPress: () => deactivatePart(container, part),
          testId: 'part-row-deactivate',
        },
    ];
    const offered = actions.filter((action) => action !== false);
    if (offered.length > 0)
      showMenu(container, { title: part.name, actions: offered, at, testId: 'part-row-sheet' });
  };
}
