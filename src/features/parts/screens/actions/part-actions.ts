/*
 * Describes what can be done with a part as one table, and builds the menu of a list row from it.
 * An entry has a label, an icon and a `run` function, and may have the permissions it `needs` and
 * a `fits` test on the part. The dialogs are entered as `run` directly, so they must keep
 * accepting the container and the part. `satisfies` checks the entries but keeps their exact keys,
 * by which the menu assigns its test ids.
 */
import {
  mdiEyeOffOutline,
  mdiPencilOutline,
  mdiPlusMinusVariant,
  mdiTagOutline,
  mdiTrayArrowDown,
  mdiTruckDeliveryOutline,
} from '@mdi/js';
import { edit } from '#core/l10n/messages.ts';
import { navigatorProvider } from '#core/navigation/navigator.ts';
import { useContainer } from '#core/providers/react.tsx';
import { type RecordAction, useRecordActions } from '#core/ui/actions/record-actions.ts';
import { showMenu } from '#core/ui/menu/show-menu.tsx';
import type { PartSummary } from '../../data/catalogue/part-summary.ts';
import { editPartPath } from '../../paths.ts';
import { adjustStock, deactivate, printLabels, returnToSupplier, stockIn } from '../../texts.ts';
import { askForAdjustment } from '../adjust/adjust-stock-dialog.tsx';
import { printPartLabels } from '../labels/print-part-labels.ts';
import { askForDelivery } from '../stock-in/stock-in-dialog.tsx';
import { askForSupplierReturn } from '../supplier-return/supplier-return-dialog.tsx';
import { deactivatePart } from './deactivate-part.ts';

/** The server knows nothing of the sample, and what is booked on it is removed with it. */
const isReal = ({ isSample }: PartSummary) => !isSample;
/**
 * The three stock actions share this test: a part without a counted stock fails it, and so does
 * the sample.
 */
const isStocked = (part: PartSummary) => part.trackStock && isReal(part);

/** What can be done with a part, from a list or on its page. */
export const partActions = {
  stockIn: {
    label: stockIn,
    icon: mdiTrayArrowDown,
    needs: ['parts.manage', 'parts.view_buy_price'],
    fits: isStocked,
    run: askForDelivery,
  },
  label: {
    label: printLabels,
    icon: mdiTagOutline,
    // This entry has neither `needs` nor `fits`, so the table sets no condition for labels, not
    // even for the sample. The printing takes a list, hence the array of one.
    run: (container, part) => printPartLabels(container, [part]),
  },
  adjust: {
    label: adjustStock,
    icon: mdiPlusMinusVariant,
    needs: ['stock.adjust'],
    fits: isStocked,
    run: askForAdjustment,
  },
  returnToSupplier: {
    label: returnToSupplier,
    icon: mdiTruckDeliveryOutline,
    needs: ['parts.manage', 'stock.adjust'],
    fits: isStocked,
    run: askForSupplierReturn,
  },
  edit: {
    label: edit,
    icon: mdiPencilOutline,
    needs: ['parts.manage'],
    fits: isReal,
    // `void` drops what `push` returns, so the action does not wait for the navigation.
    run: (container, { id }) => void container.read(navigatorProvider).push(editPartPath(id)),
  },
  deactivate: {
    label: deactivate,
    icon: mdiEyeOffOutline,
    needs: ['parts.manage'],
    // A part that is already inactive is not offered this again. A counted stock is not required,
    // unlike for the stock actions.
    fits: (part) => part.isActive && isReal(part),
    run: deactivatePart,
  },
} satisfies Record<string, RecordAction<PartSummary>>;

/** The menu of a part in a list, with the actions that this member has. */
export function usePartMenu() {
  // The hooks run while the list renders; the function returned below can then be called from an
  // event handler, once for whichever row was pressed.
  const container = useContainer();
  const offer = useRecordActions(partActions);
  return (part: PartSummary, at?: { x: number; y: number }) =>
    showMenu(container, {
      title: part.name,
      at,
      testId: 'part-row-sheet',
      actions: offer(part, {
        stockIn: 'part-row-stockIn',
        label: 'part-row-label',
        adjust: 'part-row-adjust',
        edit: 'part-row-edit',
        deactivate: 'part-row-deactivate',
      }),
    });
}
