/*
 * Builds the buttons for a part and sorts them into a next step, ordinary actions and an overflow
 * menu. Editing needs 'parts.manage', adjusting needs 'stock.adjust' and a tracked stock, and a
 * return to the supplier needs all of these; printing labels has no condition. The permissions are
 * watched, so the buttons follow when they change.
 */
import { mdiPencilOutline, mdiPlusMinusVariant, mdiTagOutline, mdiTruckDeliveryOutline } from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { edit } from '#core/l10n/messages.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useContainer, useWatch } from '#core/providers/index.ts';
import type { PageAction } from '#core/ui/page/page-action.ts';
import type { PartSummary } from '../../data/catalogue/part-summary.ts';
import { editPartPath } from '../../paths.ts';
import { adjustStock, printLabels, returnToSupplier } from '../../texts.ts';
import { askForAdjustment } from '../adjust/adjust-stock-dialog.tsx';
import { printPartLabels } from '../labels/print-part-labels.ts';
import { askForSupplierReturn } from '../supplier-return/supplier-return-dialog.tsx';

/**
 * The next step is absent when editing is not allowed, whereas both lists are always present and
 * the overflow may be empty.
 */
interface DetailActions {
  readonly nextStep?: PageAction;
  readonly actions: readonly PageAction[];
  readonly overflow: readonly PageAction[];
}

/** What this member can do with the part that is shown. */
export function useDetailActions(part: PartSummary): DetailActions {
  const t = useText();
  const container = useContainer();
  const navigator = useNavigator();
  const permissions = useWatch(currentPermissionsProvider);
  const mayManage = permissions.has('parts.manage');
  // A part without tracked stock has no quantity to correct, so this blocks both adjusting and
  // returning, whatever the permissions say.
  const mayAdjust = part.trackStock && permissions.has('stock.adjust');
  // Spreading false adds no key, which leaves the optional next step out altogether.
  return {
    ...(mayManage && {
      nextStep: {
        label: t(edit),
        icon: mdiPencilOutline,
        onPress: () => void navigator.push(editPartPath(part.id)),
        testId: 'part-edit',
      },
    }),
    actions: [
      {
        label: t(printLabels),
        icon: mdiTagOutline,
        // The printing function takes a list of parts, hence the array around a single one.
        onPress: () => printPartLabels(container, [part]),
        testId: 'part-label',
      },
      ...(mayAdjust
        ? [
            {
              label: t(adjustStock),
              icon: mdiPlusMinusVariant,
              pinned: true,
              onPress: () => askForAdjustment(container, part),
              testId: 'part-adjust',
            },
          ]
        : []),
    ],
    overflow:
      mayManage && mayAdjust
        ? [
            {
              label: t(returnToSupplier),
              icon: mdiTruckDeliveryOutline,
              onPress: () => askForSupplierReturn(container, part),
              testId: 'part-return',
            },
          ]
        : [],
  };
}
