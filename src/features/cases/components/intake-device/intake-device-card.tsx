import { mdiDelete } from '@mdi/js';
import { memo } from 'react';
import { accessories, deviceConditions } from '#core/codes/devices.ts';
import { PhotosField } from '#core/files/pictures/photos-field.tsx';
import { useText } from '#core/l10n/language.ts';
import { useWatch } from '#core/providers/react.tsx';
import { deviceCategoriesProvider } from '#core/shop/device-categories.ts';
import { tenantSettingsProvider } from '#core/shop/tenant-settings.ts';
import { IconButton } from '#core/ui/actions/icon-button.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import type { FormFields } from '#core/ui/form/form-fields.ts';
import { Section } from '#core/ui/layout/section.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { checksToShow, enabledFunctionalChecks } from '../../data/device/checks-to-show.ts';
import { intakeFamilyOf, withCategory } from '../../data/intake/device-families.ts';
import type { IntakeDeviceDraft } from '../../data/intake/intake-form-state.ts';
import { DeviceKindField } from '../device-kind-field.tsx';
import { FunctionalChecksPanel } from '../functional-checks/functional-checks-panel.tsx';
import { UnlockSecretField } from '../unlock/unlock-secret-field.tsx';
import { CodeChips } from './code-chips.tsx';
import { IdentityFields } from './identity-fields.tsx';
import { ProblemChoice } from './problem-choice.tsx';
import * as texts from './texts.ts';

interface IntakeDeviceCardProps {
  /** The device's place in the list, from 0 on. */
  index: number;
  /** The form of this device alone, or its line in the form of the whole intake. */
  device: FormFields<IntakeDeviceDraft>;
  /** Absent where there is only one device: an intake needs at least one. */
  onRemove?: (() => void) | undefined;
  /** Leaves out the unlock code and the photos, which are taken at the intake only. */
  isCorrection?: boolean;
}

/** One device as a customer leaves it: what it is, what is wrong with it, what it looks like. */
export const IntakeDeviceCard = memo(function IntakeDeviceCard(props: IntakeDeviceCardProps) {
  const { index, device, onRemove, isCorrection = false } = props;
  const t = useText();
  const settings = useWatch(tenantSettingsProvider);
  const categories = useWatch(deviceCategoriesProvider).data ?? [];
  const { values, change } = device;
  const family = intakeFamilyOf(categories.find(({ id }) => id === values.categoryId)?.icon);
  const keyPrefix = `intake-item-${index}`;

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
            onPress={onRemove}
            testId={`${keyPrefix}-remove`}
          />
        )
      }
    >
      <Stack gap={4}>
        <DeviceKindField
          label={t(texts.category)}
          value={values.categoryId}
          onChange={(category) => change(withCategory(values, category))}
          error={device.error('categoryId')}
          keyPrefix={keyPrefix}
        />
        <IdentityFields device={device} keyPrefix={keyPrefix} />
        <ProblemChoice device={device} keyPrefix={keyPrefix} />
        <CodeChips
          label={t(texts.accessoriesLeft)}
          codes={accessories}
          offered={family.accessories}
          chosen={values.accessories}
          onChange={(chosen) => change({ accessories: chosen })}
          keyPrefix={`${keyPrefix}-accessory`}
        />
        <CodeChips
          label={t(texts.condition)}
          codes={deviceConditions}
          offered={family.conditions}
          chosen={values.condition}
          onChange={(condition) => change({ condition })}
          keyPrefix={`${keyPrefix}-condition`}
        />
        <TextField
          {...device.field('conditionNote')}
          label={t(texts.conditionNote)}
          testId={`${keyPrefix}-condition-note`}
        />
        {!isCorrection && family.hasSecret && (
          <UnlockSecretField
            keyPrefix={`${keyPrefix}-secret`}
            type={values.secretType}
            code={device.secret('secretValue')}
            onChange={(secretType, secretValue) => change({ secretType, secretValue })}
          />
        )}
        <FunctionalChecksPanel
          keyPrefix={`${keyPrefix}-checks`}
          checks={checksToShow(enabledFunctionalChecks(settings), values.checks)}
          values={values.checks}
          onChange={(checks) => change({ checks })}
        />
        {!isCorrection && (
          <PhotosField
            {...device.field('photos')}
            label={t(texts.takePhotos)}
            testId={`${keyPrefix}-photo`}
          />
        )}
      </Stack>
    </Section>
  );
});
