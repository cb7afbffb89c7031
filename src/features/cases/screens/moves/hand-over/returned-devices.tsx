import { currentPermissionsProvider } from '#core/auth/session.ts';
import { itemDecisions } from '#core/codes/cases.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useWatch } from '#core/providers/index.ts';
import { AmountField } from '#core/ui/fields/amount-field.tsx';
import { Checkbox } from '#core/ui/fields/checkbox.tsx';
import { FieldGroup } from '#core/ui/fields/field-group.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import type { CaseDevice } from '../../../data/detail/case-device.ts';
import type { HandOverFormFields } from './hand-over-fields.tsx';
import * as texts from './texts.ts';

interface ReturnedDevicesProps {
  devices: readonly CaseDevice[];
  form: HandOverFormFields;
}

/** Nothing stays behind: each device is ticked as it changes hands. */
export function ReturnedDevices({ devices, form }: ReturnedDevicesProps) {
  const t = useText();
  const maySetPrice = useWatch(currentPermissionsProvider).has('cases.set_price');
  const { handedOver } = form.values;
  const fees = form.lines('fees');
  const tick = (id: string, checked: boolean) =>
    form.change({ handedOver: checked ? [...handedOver, id] : handedOver.filter((other) => other !== id) });
  return (
    <FieldGroup
      label={t(texts.devices)}
      required
      helper={t(texts.tickDevices)}
      error={form.error('handedOver')}
      testId="handover-sheet"
    >
      <Stack gap={2}>
        {devices.map((device) => {
          const { id, itemIndex, labelCode, brand, model, decision } = device;
          const fee = fees.find(({ values }) => values.itemId === id);
          const isHandedOver = handedOver.includes(id);
          return (
            <Stack key={id} gap={2}>
              <Checkbox
                label={`${isolate(labelCode)} · ${[brand, model].filter(Boolean).join(' ') || '—'}`}
                detail={t(isHandedOver ? texts.handedOver : itemDecisions.labels[decision])}
                checked={isHandedOver}
                onChange={(checked) => tick(id, checked)}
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
