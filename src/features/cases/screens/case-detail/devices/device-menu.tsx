/*
 * Builds the menu of corrections for one device. Permission and the repair's status decide whether
 * there is a menu at all; after that, `awaitsVerdict` and `removalBlock` decide about single
 * entries. The entries only start an action, and the work is done by the dialog and the device
 * actions they call.
 */
import { mdiCellphoneOff, mdiDelete, mdiPencilOutline } from '@mdi/js';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { isClosedStatus } from '#core/codes/cases.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { MenuButton } from '#core/ui/menu/menu-button.tsx';
import { type CaseDetail, devicesOfCurrentCycle } from '../../../data/detail/case-detail.ts';
import type { CaseDevice } from '../../../data/detail/case-device.ts';
import { awaitsVerdict, removalBlock } from '../../../data/edits/device-blocks.ts';
import { changeRepairability, takeOutDevice } from '../../edits/device-actions.ts';
import { openEditDevice } from '../../edits/edit-device-dialog.tsx';
import * as texts from '../../edits/texts.ts';

/**
 * Corrections to one device: its description, whether it can be repaired, and its removal. Each is offered while the
 * repair allows it.
 */
export function DeviceMenu({ detail, device }: { detail: CaseDetail; device: CaseDevice }) {
  const t = useText();
  const container = useContainer();
  const mayEdit = useWatch(currentPermissionsProvider).has('cases.edit');
  const { id: caseId, status } = detail.summary;
  if (!mayEdit || isClosedStatus(status)) return null;
  const { id, decision, itemIndex } = device;
  // Counts the current cycle only, so devices from earlier cycles do not affect whether this one
  // can be removed.
  const deviceCount = devicesOfCurrentCycle(detail).length;
  const hasUsedParts = detail.itemIdsWithParts.has(id);
  const key = `case-item-${itemIndex}`;
  // An entry whose condition fails leaves `false` in the list. The second entry serves both
  // directions: a pending device can be marked as not repairable, and one with another decision
  // can be set back to pending. Removal is offered only if `removalBlock` finds no obstacle in the
  // status, the number of devices or the parts used.
  const actions = [
    {
      label: t(texts.editDevice),
      icon: mdiPencilOutline,
      onPress: () => openEditDevice(container, detail, device),
      testId: `${key}-edit`,
    },
    awaitsVerdict(detail.summary, device) && {
      label: t(decision === 'pending' ? texts.notRepairable.confirm : texts.backToPending.confirm),
      icon: mdiCellphoneOff,
      onPress: () => changeRepairability(container, caseId, device),
      testId: `${key}-set-decision`,
    },
    !removalBlock({ status, deviceCount, hasUsedParts }) && {
      label: t(texts.removeDevice.confirm),
      icon: mdiDelete,
      intent: 'danger' as const,
      onPress: () => takeOutDevice(container, caseId, device),
      testId: `${key}-remove`,
    },
  ];
  // `instanceof Object` drops the `false` values, which are not objects. The entry for editing has
  // no condition, so the menu is not empty.
  return (
    <MenuButton
      label={t(texts.deviceActions)}
      actions={actions.filter((action) => action instanceof Object)}
      testId={`${key}-menu`}
    />
  );
}
