import type { Accessory, DeviceCondition } from '#core/codes/devices.ts';
import type { DeviceCategory } from '#core/shop/device-categories.ts';
import { emptyDevice, type IntakeDeviceDraft, type IntakeFormState } from './intake-form-state.ts';

/** Which accessories and conditions the intake offers for one family of devices. */
export interface IntakeFamily {
  readonly accessories: readonly Accessory[];
  readonly conditions: readonly DeviceCondition[];
  /** Devices of this family can be locked with a code. */
  readonly hasSecret: boolean;
}

const standard: IntakeFamily = {
  accessories: ['charger', 'cable', 'case', 'sim', 'memory_card', 'box', 'bag', 'stylus'],
  conditions: [
    'scratches',
    'cracked_screen',
    'dent',
    'good',
    'back_cover_broken',
    'bent_frame',
    'water_damage',
    'missing_buttons',
    'no_power',
  ],
  hasSecret: true,
};

const fitness: IntakeFamily = {
  accessories: ['safety_key', 'power_adapter', 'power_cord', 'remote', 'chest_strap', 'manual'],
  conditions: [
    'good',
    'scratches',
    'dent',
    'rust',
    'worn_belt',
    'cracked_console',
    'broken_part',
    'missing_part',
    'dirty',
    'noise',
    'no_power',
  ],
  hasSecret: false,
};

const fitnessIcons = ['treadmill', 'cardio', 'bicycle', 'stepper', 'strength'];

/** The family of a device category, recognised by the category's icon. */
export function intakeFamilyOf(icon: string | undefined): IntakeFamily {
  return icon !== undefined && fitnessIcons.includes(icon) ? fitness : standard;
}

/**
 * Moves a device to another category. Codes that only the former family knows are dropped; words that the staff typed
 * stay.
 */
export function withCategory(
  device: IntakeDeviceDraft,
  { id, icon }: Pick<DeviceCategory, 'id' | 'icon'>,
): IntakeDeviceDraft {
  const family = intakeFamilyOf(icon);
  return {
    ...device,
    categoryId: id,
    accessories: keepFitting(device.accessories, (of) => of.accessories, family),
    condition: keepFitting(device.condition, (of) => of.conditions, family),
    ...(!family.hasSecret && { secretType: null, secretValue: '' }),
  };
}

/** An empty device of the shop's first category. */
export function newDevice([first]: readonly DeviceCategory[]): IntakeDeviceDraft {
  return first ? withCategory(emptyDevice(), first) : emptyDevice();
}

function keepFitting(
  codes: readonly string[],
  codesOf: (family: IntakeFamily) => readonly string[],
  family: IntakeFamily,
): string[] {
  const foreign = [standard, fitness].flatMap(codesOf).filter((code) => !codesOf(family).includes(code));
  return codes.filter((code) => !foreign.includes(code));
}

/** Gives the shop's first category to each device without one. If nothing changes, it returns the same object. */
export function withDefaultCategory(
  form: IntakeFormState,
  [first]: readonly DeviceCategory[],
): IntakeFormState {
  if (!first || form.devices.every(({ categoryId }) => categoryId)) return form;
  const devices = form.devices.map((device) => (device.categoryId ? device : withCategory(device, first)));
  return { ...form, devices };
}
