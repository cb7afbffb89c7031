/*
 * Asks which parts to add to a repair and records them in one transaction. `askForCaseParts` waits
 * for the devices of the repair, then shows the dialog. The form holds the device, the chosen
 * parts and whether they are planned or used. The search and the rows both change the parts
 * through `withMore`, so one part has one line however it is added. On saving, `checkChoice`
 * judges the choice and `addCaseParts` writes it.
 */
import { mdiPlus } from '@mdi/js';
import { addPartsLabel } from '#core/l10n/counts/parts.ts';
import { useText } from '#core/l10n/language.ts';
import { numberIn } from '#core/money/typed-number.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { untilRead } from '#core/providers/until-read.ts';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { FieldGroup } from '#core/ui/fields/field-group.tsx';
import { SegmentedChoice } from '#core/ui/fields/segmented-choice.tsx';
import { SelectField } from '#core/ui/fields/select-field.tsx';
import { FormDialog } from '#core/ui/form/form-dialog.tsx';
import { useForm } from '#core/ui/form/use-form.ts';
import { useSuggested } from '#core/ui/form/use-suggested.ts';
import { Note } from '#core/ui/layout/note.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { invoiceStays } from '../../components/repair/texts.ts';
import { addCaseParts } from '../../data/repair/add-case-parts.ts';
import { casePartDevicesProvider } from '../../data/repair/case-part-lines.ts';
import { ChosenPartRow } from './chosen-part-row.tsx';
import { checkChoice, type PartChoice, withMore } from './chosen-parts.ts';
import { DevicePartSearch } from './device-part-search.tsx';
import * as texts from './texts.ts';

/**
 * Adds planned or used parts to a repair. Resolves to true if some were added. `caseItemId` is the device that is
 * selected at first.
 *
 *     await askForCaseParts(container, repair.id, device.id);
 */
export async function askForCaseParts(
  container: Container,
  caseId: string,
  caseItemId?: string,
): Promise<boolean | undefined> {
  // While its device was unknown, it offered the parts of all devices.
  await untilRead(container, [casePartDevicesProvider(caseId)]);
  const dialog = <AddCasePartsDialog caseId={caseId} caseItemId={caseItemId} />;
  // The result true comes from `save` by way of `done`. The type also allows undefined, for a
  // dialog that ends without a result.
  return showModal<boolean>(container, dialog, { size: 'l', fullScreenOnPhone: true });
}

function AddCasePartsDialog({ caseId, caseItemId }: { caseId: string; caseItemId: string | undefined }) {
  const t = useText();
  const container = useContainer();
  const devices = useWatch(casePartDevicesProvider(caseId)).data ?? [];
  // The form keeps only an id. The device is looked up in the current list each time, so its
  // label, brand and `isOver` are as fresh as the provider's data.
  const deviceOf = (id: string | undefined) => devices.find((device) => device.id === id);
  // The device given by the caller comes first, then the first device of the repair. With neither,
  // the form starts without a device.
  const usualDevice = useSuggested(caseItemId ?? devices[0]?.id);

  const form = useForm<PartChoice, boolean>(
    { caseItemId: usualDevice, parts: [], state: 'used' },
    {
      of: `add-parts ${caseId} ${caseItemId}`,
      // An id that is no longer among the devices becomes undefined here, so `checkChoice` asks
      // for a device instead of accepting the old id.
      check: (choice) => checkChoice({ ...choice, caseItemId: deviceOf(choice.caseItemId)?.id }),
      async save({ caseItemId: chosen, parts, state }) {
        // Only a part with an open price has a price field in its row. For the others `price` is
        // still the undefined that `withMore` put there.
        const added = parts.map(({ part, qty, price }) => ({
          partId: part.id,
          qty,
          sellPrice: numberIn(price),
        }));
        const { id = '', isOver } = deviceOf(chosen) ?? {};
        // For a device that is over, the choice between planned and used is hidden, yet the form
        // may still hold an earlier answer. If somebody picks `planned` for one device and then
        // switches to one that is over, the parts are recorded as `used`.
        const choice = { caseId, caseItemId: id, parts: added, state: isOver ? 'used' : state } as const;
        // All chosen parts go into a single transaction, not one for each part.
        await container.read(syncWriterProvider).transaction(addCaseParts, choice);
        return true;
      },
      failed: texts.addingFailed,
      done: useClose<boolean>(),
    },
  );
  // Undefined if the chosen id matches no device. The search then has no brand to go by and offers
  // all parts.
  const device = deviceOf(form.values.caseItemId);
  // There is one entry for each different part, so the count on the save button is not the number
  // of pieces: two screens and one battery count as 2.
  const { parts, state } = form.values;

  // The device field is left out only if the repair has exactly one device and that one is
  // selected. If the id matches no device, the field appears even for a single device, so that it
  // can be chosen.
  return (
    <FormDialog
      title={t(texts.addParts)}
      form={form}
      saveLabel={t(addPartsLabel, { count: parts.length })}
      saveIcon={mdiPlus}
      testIds={{ save: 'picker-submit', cancel: 'picker-cancel' }}
    >
      {(devices.length !== 1 || !device) && (
        <SelectField
          {...form.field('caseItemId')}
          value={device?.id}
          label={t(texts.device)}
          options={devices.map(({ id, label }) => ({ value: id, label }))}
          required
          testId="picker-item"
        />
      )}
      <DevicePartSearch
        device={device}
        onPick={(part) => form.changeLines('parts', (chosen) => withMore(chosen, part))}
        error={form.error('parts')}
      />
      {parts.length > 0 && (
        <Section title={t(texts.selectedParts)}>
          {form.lines('parts').map((line) => (
            <ChosenPartRow
              key={line.key}
              line={line}
              leavesStock={state === 'used'}
              onChange={(by) => form.changeLines('parts', (chosen) => withMore(chosen, line.values.part, by))}
            />
          ))}
        </Section>
      )}
      {device?.isOver && <Note>{t(invoiceStays)}</Note>}
      {parts.length > 0 && !device?.isOver && (
        <FieldGroup label={t(texts.recordAs)}>
          <SegmentedChoice
            {...form.field('state')}
            label={t(texts.recordAs)}
            options={[
              { value: 'planned', label: t(texts.asPlanned) },
              { value: 'used', label: t(texts.asUsed) },
            ]}
            testId="picker-state"
          />
        </FieldGroup>
      )}
    </FormDialog>
  );
}
