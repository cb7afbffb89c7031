import {
  mdiBicycle,
  mdiCellphone,
  mdiDevices,
  mdiDumbbell,
  mdiGamepadVariant,
  mdiHeartPulse,
  mdiLaptop,
  mdiRun,
  mdiStairs,
  mdiTablet,
  mdiTelevision,
  mdiWashingMachine,
  mdiWatch,
} from '@mdi/js';

const icons: Readonly<Partial<Record<string, string>>> = {
  phone: mdiCellphone,
  smartphone: mdiCellphone,
  laptop: mdiLaptop,
  computer: mdiLaptop,
  tablet: mdiTablet,
  tv: mdiTelevision,
  appliance: mdiWashingMachine,
  treadmill: mdiRun,
  cardio: mdiHeartPulse,
  bicycle: mdiBicycle,
  stepper: mdiStairs,
  strength: mdiDumbbell,
  console: mdiGamepadVariant,
  watch: mdiWatch,
};

/** The picture of a category's devices, by its stored name. */
export function deviceKindIcon(kind: string): string {
  return icons[kind] ?? mdiDevices;
}
