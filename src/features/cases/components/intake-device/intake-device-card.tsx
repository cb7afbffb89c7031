import { mdiDelete } from '@mdi/js';
import { memo } from 'react';
import { accessories, deviceConditions } from '#core/codes/devices.ts';
import { sameValue } from '#core/data/same-value.ts';
import type { PickedFile } from '#core/files/images/prepare-image.ts';
import { useText } from '#core/l10n/language.ts';
import { useWatch } from '#core/providers/index.ts';
import { deviceCategoriesProvider } from '#core/shop/device-categories.ts';
import { tenantSettingsProvider } from '#core/shop/tenant-settings.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { Chip } from '#core/ui/chips/chip.tsx';
import { FieldGroup } from '#core/ui/fields/field-group.tsx';
import { TextField } from '#core/ui/fields/text-field.tsx';
import { Section } from '#core/ui/layout/section.tsx';
import { Stack } from '#core/ui/layout/stack.tsx';
import { checksToShow, enabledFunctionalChecks } from '../../data/device/checks-to-show.ts';
import { intakeFamilyOf, withCategory } from '../../data/intake/device-families.ts';
import type { IntakeDeviceDraft } from '../../data/intake/intake-form-state.ts';
import { type DeviceError, longestTexts } from '../../data/intake/validate-intake.ts';
import { deviceKindIcon } from '../device-kind-icon.ts';
import { FunctionalChecksPanel } from '../functional-checks/functional-checks-panel.tsx';
import { UnlockSecretField } from '../unlock/unlock-secret-field.tsx';
import { CodeChips } from './code-chips.tsx';
import styles from './intake-device-card.module.css';
import { PhotoStrip } from './photo-strip.tsx';
import { ProblemChoice } from './problem-choice.tsx';
import { SerialField } from './serial-field.tsx';
import * as texts from './texts.ts';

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
  const settings = useWatch(tenantSettingsProvider);
  const categories = useWatch(deviceCategoriesProvider).data ?? [];
  const family = intakeFamilyOf(categories.find(({ id }) => id === device.categoryId)?.icon);
  const keyPrefix = `intake-item-${index}`;
  const change = (changes: Partial<IntakeDeviceDraft>) => props.onChange(device.key, changes);
  const tooLong = (error: keyof typeof longestTexts) =>
    errors.has(error) ? t(texts.tooManyCharacters, { count: longestTexts[error] }) : undefined;

  return (
    <Section
      title={t(texts.deviceNumber, { n: index + 1 })}
      end={
        onRemove && (
          <IntentButton
            label={t(texts.removeDevice)}
            icon={mdiDelete}
            iconOnly
            size="m"
            intent="danger"
            variant="transparent"
            onPress={() => onRemove(device.key)}
            testId={`${keyPrefix}-remove`}
          />
        )
      }
    >
      <Stack gap={4}>
        <FieldGroup
          label={t(texts.category)}
          required
          error={
            errors.has('category_id')
              ? t(categories.length > 0 ? texts.chooseCategory : texts.noCategories)
              : undefined
          }
        >
          {categories.map((category) => (
            <Chip
              key={category.id}
              label={t(category.name)}
              icon={deviceKindIcon(category.icon)}
              selected={category.id === device.categoryId}
              onToggle={() => change(withCategory(device, category))}
              testId={`${keyPrefix}-category-${category.id}`}
            />
          ))}
        </FieldGroup>
        <div className={styles.identity}>
          <TextField
            label={t(texts.brand)}
            value={device.brand}
            onChange={(brand) => change({ brand })}
            error={tooLong('brand')}
            testId={`${keyPrefix}-brand`}
          />
          <TextField
            label={t(texts.model)}
            value={device.model}
            onChange={(model) => change({ model })}
            error={tooLong('model')}
            testId={`${keyPrefix}-model`}
          />
          <TextField
            label={t(texts.color)}
            value={device.color}
            onChange={(color) => change({ color })}
            error={tooLong('color')}
            testId={`${keyPrefix}-color`}
          />
          <SerialField
            keyPrefix={keyPrefix}
            value={device.serial}
            onChange={(serial) => change({ serial })}
            error={tooLong('serial_imei')}
          />
        </div>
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
