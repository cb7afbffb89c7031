/*
 * Lets a member choose which devices of a closed repair came back, and why, and reopens the repair
 * for them. `openReopen` loads the repair and waits for the dialog, whose form holds the choices
 * until `save` hands them to the `reopenCase` transaction. Warranty runs through all of it: it
 * helps to preselect devices, controls the switch for free labor and decides whether an extra
 * confirmation is needed. A second way out closes the dialog and starts a new repair for the same
 * customer.
 */
import { mdiPlus, mdiReplay } from '@mdi/js';
import { caseStatuses, type ReopenReason, reopenReasons } from '#core/codes/cases.ts';
import { textLimits } from '#core/data/text-limits.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { todayProvider } from '#core/time/now.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { ChipField } from '#core/ui/fields/chip-field.tsx';
import { FieldGroup } from '#core/ui/fields/field-group.tsx';
import { codeOptions } from '#core/ui/fields/option.ts';
import { Switch } from '#core/ui/fields/switch.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { FormDialog } from '#core/ui/form/form-dialog.tsx';
import type { Problems } from '#core/ui/form/form-problems.ts';
import { useForm } from '#core/ui/form/use-form.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { confirm } from '#core/ui/modal/confirm.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { DeviceCheckbox } from '../../../components/device-checkbox.tsx';
import { type CaseSummary, caseDisplayReference } from '../../../data/case-summary.ts';
import { type CaseDetail, caseDetailProvider } from '../../../data/detail/case-detail.ts';
import { reopenCase } from '../../../data/workflow/reopen.ts';
import { likelyToReturn, returnableDevices } from '../../../data/workflow/returnable-devices.ts';
import { isUnderWarranty } from '../../../data/workflow/warranty.ts';
import { warrantyLaborFreeSetting } from '../../../data/workflow/workflow-settings.ts';
import { beginRepair } from '../../intake/begin-repair.ts';
import { noteNeeded } from '../cancel/texts.ts';
import { notSaved } from '../texts.ts';
import * as texts from './texts.ts';

/** Reopens a closed repair for devices that came back. Resolves to true if it was reopened. */
export async function openReopen(container: Container, { id }: Pick<CaseSummary, 'id'>): Promise<boolean> {
  // A repair that cannot be found counts as not reopened. No message is shown here.
  const detail = await container.load(caseDetailProvider(id));
  if (!detail) return false;
  const dialog = <ReopenDialog detail={detail} />;
  // The comparison folds both a dismissal and the switch to a new repair into false, so the caller
  // has to tell only two outcomes apart.
  return (await showModal<boolean>(container, dialog, { fullScreenOnPhone: true })) === true;
}

/**
 * The values of the form while it is edited. They are not yet what is stored, as `save` adds the
 * date, the repair and the warranty confirmation.
 */
interface Reopening {
  readonly itemIds: readonly string[];
  /**
   * Undefined while no reason is selected. The form starts with the same problem as its reason.
   */
  readonly reason: ReopenReason | undefined;
  readonly note: string;
  readonly laborFree: boolean;
}

function ReopenDialog({ detail }: { detail: CaseDetail }) {
  const t = useText();
  const format = useFormats();
  const container = useContainer();
  const close = useClose<boolean>();
  // One date serves the preselection, the labels, the warranty check and the transaction, so that
  // they cannot disagree about a warranty that ends today.
  const today = useWatch(todayProvider);
  // The shop's setting is the starting value of the switch, which the member can change for this
  // repair.
  const laborFree = useWatch(warrantyLaborFreeSetting);
  const { summary } = detail;
  const reference = caseDisplayReference(summary);
  // Only these devices are offered and saved. The others of the repair are left out of the dialog.
  const devices = returnableDevices(detail.devices);
  const covered = devices.filter(({ warrantyUntil }) => isUnderWarranty(warrantyUntil, today));
  // One covered device is enough. If a is under warranty and b is not, [a, b] gives true and [b]
  // gives false, and so does an empty selection.
  const isAnyCovered = (ids: readonly string[]) => covered.some(({ id }) => ids.includes(id));

  // The key contains the current cycle as well as the id, so a repair that is reopened again later
  // gets a different one. The number in the type is what the transaction returns, and `done`
  // receives it as `n`.
  const form = useForm<Reopening, number>(
    { itemIds: likelyToReturn(devices, today), reason: 'same_problem', note: '', laborFree },
    {
      of: `reopen-repair ${summary.id} ${summary.currentCycle}`,
      check: checkReopening,
      // `reopening` keeps the remaining values, the note and the choice of free labor, which are
      // passed on as they are.
      async save({ itemIds, reason, ...reopening }) {
        // Coverage is worked out again from the devices that are ticked at the time of saving. If
        // none is covered, the member has to agree first, and a refusal returns false before
        // anything is written.
        const isCovered = isAnyCovered(itemIds);
        if (!isCovered && !(await askWhetherToReopen(container, t))) return false;
        // The ids are taken from `devices` and then filtered, not copied from the form. This keeps
        // the order of the list and drops ids that are not in it: for devices a, b, c with c and a
        // ticked in that order, the result is a, c.
        return container.read(syncWriterProvider).transaction(reopenCase, {
          ...reopening,
          caseId: summary.id,
          reason: reason!,
          today,
          itemIds: devices.map(({ id }) => id).filter((id) => itemIds.includes(id)),
          isOutOfWarrantyConfirmed: !isCovered,
          // Passed as a function, because the language and the date format are known here but not
          // in the transaction, which supplies the remark. The date is the day when the repair was
          // taken in.
          noteOf: (remark) => t(texts.formerRemark, { date: format.date(summary.receivedAt), remark }),
        });
      },
      // Closing with true is what makes `openReopen` report success. The message follows, so it is
      // not tied to the dialog.
      done(n) {
        close(true);
        showSnack(container, t(texts.reopened, { reference, n }));
      },
      failed: notSaved,
    },
  );
  // Read on each render, so the note becomes required when the reason changes to 'other', and the
  // switch for free labor comes and goes with the ticked devices.
  const { itemIds, reason } = form.values;
  // The save button names the cycle that would begin: a repair in cycle 1 is reopened as 2. The
  // note that all devices are out of warranty looks at every device offered, whereas the switch
  // for free labor looks only at the ticked ones.
  return (
    <FormDialog
      title={t(texts.title, { reference: isolate(reference) })}
      form={form}
      saveLabel={t(texts.reopenAs, { n: summary.currentCycle + 1 })}
      saveIcon={mdiReplay}
      testIds={{ save: 'reopen-submit' }}
    >
      {summary.closedAt !== null && (
        <Note size="m">
          {t(texts.closedOn, {
            date: format.date(summary.closedAt),
            status: t(caseStatuses.labels[summary.status]),
          })}
        </Note>
      )}
      <FieldGroup label={t(texts.devices)} required error={form.error('itemIds')}>
        <Stack gap={1}>
          {devices.map((device) => (
            <DeviceCheckbox
              key={device.id}
              device={device}
              detail={
                device.warrantyUntil !== null && isUnderWarranty(device.warrantyUntil, today)
                  ? t(texts.underWarrantyUntil, { date: format.day(device.warrantyUntil) })
                  : t(texts.outOfWarranty)
              }
              ticked={itemIds}
              onChange={(ticked) => form.change({ itemIds: ticked })}
              testId={`reopen-item-${device.itemIndex}`}
            />
          ))}
        </Stack>
      </FieldGroup>
      {covered.length === 0 && <Note>{t(texts.allOutOfWarranty)}</Note>}
      <ChipField
        {...form.field('reason')}
        label={t(texts.reason)}
        options={codeOptions(t, reopenReasons, 'reopen-reason')}
        required
      />
      <TextField
        {...form.field('note')}
        label={t(texts.note)}
        required={reason === 'other'}
        lines={2}
        maxLength={textLimits.repair.moveNote}
        testId="reopen-note"
      />
      {isAnyCovered(itemIds) && (
        <Switch {...form.box('laborFree')} label={t(texts.laborFree)} testId="reopen-labor-free" />
      )}
      <NewRepairButton customerId={summary.customerId} />
    </FormDialog>
  );
}

/** Takes the device in as a new repair instead, for a fault that has nothing to do with the old one. */
function NewRepairButton({ customerId }: { customerId: string }) {
  const t = useText();
  const container = useContainer();
  const close = useClose<boolean>();
  // Closes with false, since the old repair stays as it is, and only then starts the intake. The
  // intake is not awaited, so the dialog does not wait for the new repair to be finished.
  function takeIn() {
    close(false);
    void beginRepair(container, customerId);
  }
  return (
    <IntentButton
      label={t(texts.newForCustomer)}
      icon={mdiPlus}
      variant="outline"
      size="m"
      onPress={takeIn}
      testId="reopen-linked"
    />
  );
}

/**
 * An entry of `undefined` means that the field is fine. A note is demanded only for the reason
 * 'other', and spaces do not count: '  ' is refused there, while an empty note passes with any
 * other reason.
 */
function checkReopening({ itemIds, reason, note }: Reopening): Problems<Reopening> {
  return {
    itemIds: itemIds.length === 0 ? texts.chooseDevice : undefined,
    note: reason === 'other' && !note.trim() ? noteNeeded : undefined,
  };
}

/**
 * Receives `t` from the dialog, because it runs during saving, outside of rendering, where the
 * `useText` hook cannot be called. `save` takes a falsy answer as a refusal.
 */
const askWhetherToReopen = (container: Container, t: ReturnType<typeof useText>) =>
  confirm(container, {
    title: t(texts.reopenAnyway.title),
    confirmLabel: t(texts.reopenAnyway.confirm),
    intent: 'warning',
    testIds: { primary: 'reopen-anyway' },
  });
