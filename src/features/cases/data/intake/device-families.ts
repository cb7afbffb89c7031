import type { Accessory, DeviceCondition } from '#core/codes/devices.ts';
import type { DeviceCategory } from '#core/shop/device-categories.ts';
import { emptyDevice, type IntakeDeviceDraft, type IntakeFormState } from './intake-form-state.ts';

/** What is asked of a device when it comes in. */
export interface IntakeFamily {
  readonly accessories: readonly Accessory[];
  readonly conditions: readonly DeviceCondition[];
  /** It can be locked with a code. */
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

/** The family of a category, by its icon. */
export function intakeFamilyOf(icon: string | undefined): IntakeFamily {
  return icon !== undefined && fitnessIcons.includes(icon) ? fitness : standard;
}

/** The device in another category: what only the former family has is dropped, the staff's own words stay. */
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

/** A device that nobody has described, of the shop's first category. */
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

/** Gives the shop's first category to each device without one. Where all have one, it is the same form. */
export function withDefaultCategory(
  form: IntakeFormState,
  [first]: readonly DeviceCategory[],
): IntakeFormState {
  if (!first || form.devices.every(({ categoryId }) => categoryId)) return form;
  const devices = form.devices.map((device) => (device.categoryId ? device : withCategory(device, first)));
  return { ...form, devices };
}
