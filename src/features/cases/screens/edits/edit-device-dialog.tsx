/*
 * Shows a modal form that corrects one device of a repair or adds another to it. The opener loads
 * what the form offers first and only then mounts the dialog, which watches the repair while it is
 * open. The same component serves both cases: whether there is a device decides the title, the
 * starting values, the check and the transaction. A save hands the draft to the sync writer in its
 * submitted form, and success closes the dialog with true, which becomes the result of the opener.
 */
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { commonProblemsProvider } from '#core/shop/common-problems.ts';
import { deviceCategoriesProvider } from '#core/shop/device-categories.ts';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { FormDialog } from '#core/ui/form/form-dialog.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { checkDevice } from '../../components/intake-device/check-device.ts';
import { IntakeDeviceCard } from '../../components/intake-device/intake-device-card.tsx';
import { builtInProblems } from '../../components/intake-device/texts.ts';
import { caseDisplayReference } from '../../data/case-summary.ts';
import { type CaseDetail, caseDetailProvider, devicesOfCurrentCycle } from '../../data/detail/case-detail.ts';
import { type CaseDevice, caseDeviceName } from '../../data/detail/case-device.ts';
import { notChanged } from '../../data/edits/case-edit-refused.ts';
import { draftOfDevice } from '../../data/edits/device-draft.ts';
import { addDevice, editDevice } from '../../data/edits/edit-devices.ts';
import { newDevice } from '../../data/intake/device-families.ts';
import type { IntakeDeviceDraft } from '../../data/intake/intake-form-state.ts';
import { deviceInput } from '../../data/intake/intake-submission.ts';
import type { OfferedProblem } from '../../data/intake/problem-picks.ts';
import * as texts from './texts.ts';

/**
 * Corrects the description of a device, or adds a device if none is given. Resolves to true if something was saved.
 */
export async function openEditDevice(
  container: Container,
  detail: CaseDetail,
  device?: CaseDevice,
): Promise<boolean> {
  // Awaited before the modal is shown, so a failed load rejects this call and no half-filled
  // dialog appears.
  const known = await container.load(commonProblemsProvider);
  const problems = [...known, ...builtInProblems.map((label) => ({ label }))];
  const blank = newDevice(await container.load(deviceCategoriesProvider));
  const dialog = <EditDeviceDialog opened={{ detail, device }} problems={problems} blank={blank} />;
  // Only an explicit true, the value `done` passes to `close`, counts as saved. Every other result
  // becomes false.
  return (await showModal<boolean>(container, dialog, { size: 'l', fullScreenOnPhone: true })) === true;
}

interface EditDeviceDialogProps {
  /** The repair and the device when the dialog was opened. `device` is undefined while one is being added. */
  opened: { detail: CaseDetail; device: CaseDevice | undefined };
  /** What can have been picked at the intake. */
  problems: readonly OfferedProblem[];
  /** The empty form for an added device. */
  blank: IntakeDeviceDraft;
}

function EditDeviceDialog({ opened, problems, blank }: EditDeviceDialogProps) {
  const t = useText();
  const container = useContainer();
  const close = useClose<boolean>();
  const { id: caseId } = opened.detail.summary;
  // Until the watch has data, the detail from the opening stands in, so the form has values at the
  // first render.
  const detail = useWatch(caseDetailProvider(caseId)).data ?? opened.detail;
  // Looked up again by id, so the dialog works with the watched version of the device. If the
  // device is no longer in the list, the one from the opening is kept, and the dialog does not
  // turn into an addition. While adding, both sides stay undefined.
  const device = detail.devices.find(({ id }) => id === opened.device?.id) ?? opened.device;
  const form = useForm(device ? draftOfDevice(device, problems) : blank, {
    of: `device ${caseId} ${device?.id ?? 'new'}`,
    // Old devices may lack a category. Other mistakes can be corrected without choosing one.
    check: (values) => ({ ...checkDevice(values), ...(device && { categoryId: undefined }) }),
    async save(values, { before }) {
      const writer = container.read(syncWriterProvider);
      const input = deviceInput(values);
      if (!device) return writer.transaction(addDevice, caseId, input);
      // Both versions go through `deviceInput`, so the edit receives old and new values in the
      // same shape. An addition has no earlier version to send.
      return writer.transaction(editDevice, {
        caseId,
        itemId: device.id,
        input,
        before: deviceInput(before),
      });
    },
    done() {
      close(true);
      showSnack(container, t(texts.deviceSaved));
    },
    failed: notChanged,
  });
  // The card's index is one less than `itemIndex`: a device with 3 gets 2. An added device takes
  // the count of the current cycle, so with two devices there it also gets 2, the place after 0
  // and 1.
  return (
    <FormDialog
      title={
        device
          ? t(texts.editTitle, { name: isolate(caseDeviceName(device)) })
          : t(texts.addDeviceTitle, { reference: isolate(caseDisplayReference(detail.summary)) })
      }
      form={form}
      testIds={{ save: 'item-form-save' }}
    >
      <IntakeDeviceCard
        index={device ? device.itemIndex - 1 : devicesOfCurrentCycle(detail).length}
        device={form}
        isCorrection
      />
    </FormDialog>
  );
}
