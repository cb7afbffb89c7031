import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { type Container, useContainer } from '#core/providers/index.ts';
import { commonProblemsProvider } from '#core/shop/common-problems.ts';
import { deviceCategoriesProvider } from '#core/shop/device-categories.ts';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { FormDialog } from '#core/ui/form/form-dialog.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { IntakeDeviceCard } from '../../components/intake-device/intake-device-card.tsx';
import { caseDisplayReference } from '../../data/case-summary.ts';
import { type CaseDetail, devicesOfCurrentCycle } from '../../data/detail/case-detail.ts';
import { type CaseDevice, caseDeviceName } from '../../data/detail/case-device.ts';
import { notChanged } from '../../data/edits/case-edit-refused.ts';
import { draftOfDevice } from '../../data/edits/device-draft.ts';
import { addDevice, editDevice } from '../../data/edits/edit-devices.ts';
import { withCategory } from '../../data/intake/device-families.ts';
import { emptyDevice, type IntakeDeviceDraft } from '../../data/intake/intake-form-state.ts';
import { deviceInput } from '../../data/intake/intake-submission.ts';
import { type DeviceError, deviceErrors } from '../../data/intake/validate-intake.ts';
import * as texts from './texts.ts';

/** Corrects the description of a device, or adds one to the repair. True once it was saved. */
export async function openEditDevice(
  container: Container,
  detail: CaseDetail,
  device?: CaseDevice,
): Promise<boolean> {
  const [first] = await container.load(deviceCategoriesProvider);
  const empty = emptyDevice();
  const draft = device
    ? draftOfDevice(device, await container.load(commonProblemsProvider))
    : first
      ? withCategory(empty, first)
      : empty;
  const dialog = <EditDeviceDialog detail={detail} device={device} draft={draft} />;
  return (await showModal<boolean>(container, dialog, { size: 'l', fullScreenOnPhone: true })) === true;
}

interface EditDeviceDialogProps {
  detail: CaseDetail;
  /** Absent for one that is added. */
  device: CaseDevice | undefined;
  draft: IntakeDeviceDraft;
}

function EditDeviceDialog({ detail, device, draft }: EditDeviceDialogProps) {
  const t = useText();
  const container = useContainer();
  const close = useClose<boolean>();
  const { id: caseId } = detail.summary;
  const form = useForm(draft, {
    // The card says what is wrong.
    check: (values) => ({ key: errorsOf(values, device).length > 0 || undefined }),
    async save(values) {
      const writer = container.read(syncWriterProvider);
      const input = deviceInput(values);
      if (!device) return addDevice(writer, caseId, input);
      // Faults that the shop no longer lists stay, unless somebody chose others.
      const isUntouched = values.problemIds === draft.problemIds;
      const problemIds = isUntouched ? device.reportedProblemIds : values.problemIds;
      return editDevice(writer, { caseId, itemId: device.id, input: { ...input, problemIds } });
    },
    done() {
      close(true);
      showSnack(container, t(texts.deviceSaved));
    },
    failed: notChanged,
  });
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
        device={form.values}
        errors={new Set(form.isChecked ? errorsOf(form.values, device) : [])}
        onChange={(_, changes) => form.change(changes)}
        withoutSecret
      />
    </FormDialog>
  );
}

/** A device that was taken in without a kind can be corrected without one. */
function errorsOf(draft: IntakeDeviceDraft, device: CaseDevice | undefined): DeviceError[] {
  return deviceErrors(draft).filter((error) => error !== 'category_id' || !device);
}
