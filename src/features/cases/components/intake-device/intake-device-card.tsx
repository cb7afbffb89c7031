import { mdiDelete } from '@mdi/js';
import { memo } from 'react';
import { accessories, deviceConditions } from '#core/codes/devices.ts';
import { sameValue } from '#core/data/same-value.ts';
import type { PickedFile } from '#core/files/images/prepare-image.ts';
import { useText } from '#core/l10n/language.ts';
import { useWatch } from '#core/providers/index.ts';
import { deviceCategoriesProvider } from '#core/shop/device-categories.ts';
import { tenantSettingsProvider } from '#core/shop/tenant-settings.ts';
import { IconButton } from '#core/ui/actions/icon-button.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { checksToShow, enabledFunctionalChecks } from '../../data/device/checks-to-show.ts';
import { intakeFamilyOf } from '../../data/intake/device-families.ts';
import type { IntakeDeviceDraft } from '../../data/intake/intake-form-state.ts';
import type { DeviceError } from '../../data/intake/validate-intake.ts';
import { FunctionalChecksPanel } from '../functional-checks/functional-checks-panel.tsx';
import { UnlockSecretField } from '../unlock/unlock-secret-field.tsx';
import { CategoryChoice } from './category-choice.tsx';
import { CodeChips } from './code-chips.tsx';
import { IdentityFields } from './identity-fields.tsx';
import { PhotoStrip } from './photo-strip.tsx';
import { ProblemChoice } from './problem-choice.tsx';
import * as texts from './texts.ts';
import { useTooLong } from './use-too-long.ts';

interface IntakeDeviceCardProps {
  /** Its place among the devices, from 0 on. */
  index: number;
  device: IntakeDeviceDraft;
  errors: ReadonlySet<DeviceError>;
  onChange: (device: string, changes: Partial<IntakeDeviceDraft>) => void;
  /** Absent for the only device. */
  onRemove?: ((device: string) => void) | undefined;
  /** Leaves out how the device is unlocked. */
  withoutSecret?: boolean;
  /** Absent where no photos are taken. */
  photos?: DevicePhotos | undefined;
}

export interface DevicePhotos {
  readonly taken: readonly PickedFile[];
  readonly onAdd: (device: string) => unknown;
  readonly onRemove: (device: string, photo: PickedFile) => void;
}

/** One device as a customer leaves it: what it is, what is wrong with it, what it looks like. */
export const IntakeDeviceCard = memo(function IntakeDeviceCard(props: IntakeDeviceCardProps) {
  const { index, device, errors, onRemove, withoutSecret, photos } = props;
  const t = useText();
  const tooLong = useTooLong(errors);
  const settings = useWatch(tenantSettingsProvider);
  const categories = useWatch(deviceCategoriesProvider).data ?? [];
  const family = intakeFamilyOf(categories.find(({ id }) => id === device.categoryId)?.icon);
  const keyPrefix = `intake-item-${index}`;
  const change = (changes: Partial<IntakeDeviceDraft>) => props.onChange(device.key, changes);

  return (
    <Section
      title={t(texts.deviceNumber, { n: index + 1 })}
      end={
        onRemove && (
          <IconButton
            label={t(texts.removeDevice)}
            icon={mdiDelete}
            size="m"
            intent="danger"
            onPress={() => onRemove(device.key)}
            testId={`${keyPrefix}-remove`}
          />
        )
      }
    >
      <Stack gap={4}>
        <CategoryChoice
          device={device}
          isMissing={errors.has('category_id')}
          onChange={change}
          keyPrefix={keyPrefix}
        />
        <IdentityFields device={device} errors={errors} onChange={change} keyPrefix={keyPrefix} />
        <ProblemChoice
          keyPrefix={keyPrefix}
          device={device}
          onChange={change}
          isInvalid={errors.has('reported_problem')}
        />
        <CodeChips
          label={t(texts.accessoriesLeft)}
          codes={accessories}
          offered={family.accessories}
          chosen={device.accessories}
          onChange={(chosen) => change({ accessories: chosen })}
          keyPrefix={`${keyPrefix}-accessory`}
        />
        <CodeChips
          label={t(texts.condition)}
          codes={deviceConditions}
          offered={family.conditions}
          chosen={device.condition}
          onChange={(condition) => change({ condition })}
          keyPrefix={`${keyPrefix}-condition`}
        />
        <TextField
          label={t(texts.conditionNote)}
          value={device.conditionNote}
          onChange={(conditionNote) => change({ conditionNote })}
          error={tooLong('condition_note')}
          testId={`${keyPrefix}-condition-note`}
        />
        {!withoutSecret && family.hasSecret && (
          <UnlockSecretField
            keyPrefix={`${keyPrefix}-secret`}
            type={device.secretType}
            value={device.secretValue}
            onChange={(secretType, secretValue) => change({ secretType, secretValue })}
            isInvalid={errors.has('secret')}
          />
        )}
        <FunctionalChecksPanel
          keyPrefix={`${keyPrefix}-checks`}
          checks={checksToShow(enabledFunctionalChecks(settings), device.checks)}
          values={device.checks}
          onChange={(checks) => change({ checks })}
        />
        {photos && (
          <PhotoStrip
            keyPrefix={keyPrefix}
            photos={photos.taken}
            onAdd={() => photos.onAdd(device.key)}
            onRemove={(photo) => photos.onRemove(device.key, photo)}
          />
        )}
      </Stack>
    </Section>
  );
}, sameValue);
