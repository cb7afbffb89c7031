/*
 * Lists the devices of the current cycle as checkboxes and, where the form has a fee line for a
 * device, puts an amount field below it. Ticks and fees live in the form, so this component keeps
 * no state of its own and redraws from `form.values`. What was left with a device is looked up
 * among the devices of the whole repair, not just those of this cycle.
 */
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { itemDecisions } from '#core/codes/cases.ts';
import { accessories } from '#core/codes/devices.ts';
import { nameOfCode } from '#core/data/codes.ts';
import { joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useWatch } from '#core/providers/react.tsx';
import { AmountField } from '#core/ui/fields/amount-field.tsx';
import { FieldGroup } from '#core/ui/fields/field-group.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { seenAtIntake } from '#documents/cases/seen-at-intake.ts';
import { DeviceCheckbox } from '../../../components/device-checkbox.tsx';
import { type CaseDetail, devicesOfCurrentCycle } from '../../../data/detail/case-detail.ts';
import type { HandOverFormFields } from './hand-over-fields.tsx';
import { noDevices } from './hand-over-form.ts';
import * as texts from './texts.ts';

interface ReturnedDevicesProps {
  detail: CaseDetail;
  form: HandOverFormFields;
}

/** A checkbox for each device with what was left with it, to be ticked when it is handed over, so that nothing is forgotten. */
export function ReturnedDevices({ detail, form }: ReturnedDevicesProps) {
  const t = useText();
  const devices = devicesOfCurrentCycle(detail);
  // Without this permission a fee stays visible but cannot be edited, so the member can still tell
  // the customer what it is.
  const maySetPrice = useWatch(currentPermissionsProvider).has('cases.set_price');
  // The ids of the ticked devices. A ticked device shows "handed over" in place of its decision,
  // followed by its accessories in both cases.
  const { handedOver } = form.values;
  // The form decides which devices have a fee line, so there may be fewer lines than devices.
  const fees = form.lines('fees');
  // Gives a text if there are no devices to tick, and something falsy otherwise. That text then
  // replaces the request to tick them, which would make no sense above an empty list.
  const onTheirWay = noDevices(devices);
  return (
    <FieldGroup
      label={t(texts.devices)}
      required
      helper={onTheirWay && t(onTheirWay)}
      error={form.error('handedOver')}
      testId="handover-sheet"
    >
      <Stack gap={2}>
        {!onTheirWay && <Note>{t(texts.tickDevices)}</Note>}
        {devices.map((device) => {
          const { id, itemIndex, decision } = device;
          // Matched by id, not by position, because the two lists can differ in length. With
          // devices a and b and a single line for b, only b gets an amount field, and a lookup by
          // index would put it under a.
          const fee = fees.find(({ values }) => values.id === id);
          return (
            <Stack key={id} gap={2}>
              <DeviceCheckbox
                device={device}
                detail={joinFacts([
                  t(handedOver.includes(id) ? texts.handedOver : itemDecisions.labels[decision]),
                  ...seenAtIntake(device, detail.devices).accessories.map((code) =>
                    nameOfCode(t, accessories, code),
                  ),
                ])}
                ticked={handedOver}
                onChange={(ticked) => form.change({ handedOver: ticked })}
                testId={`handover-item-${itemIndex}`}
              />
              {fee && (
                <AmountField
                  {...fee.field('amount')}
                  label={t(texts.diagnosisFee)}
                  centimes
                  plain
                  disabled={!maySetPrice}
                  testId={`handover-fee-${itemIndex}`}
                />
              )}
            </Stack>
          );
        })}
      </Stack>
    </FieldGroup>
  );
}
