import { sameValue } from '#core/data/same-value.ts';

/** What was noted of a device when it was taken in. */
interface Intake {
  readonly id: string;
  readonly accessories: readonly string[];
  readonly condition: readonly string[];
  readonly conditionNote: string | null;
  readonly checksIntake: object | undefined;
  /** The same device on its last visit. */
  readonly reopenedFromItemId: string | null;
}

/**
 * The accessories and condition with which a device came this time. When a repair is reopened, these are copied from the
 * last visit. They only count once somebody has changed or tested them, so that the customer signs nothing outdated.
 *
 *     seenAtIntake(device, repair.devices).accessories // ['charger']
 */
export function seenAtIntake(
  { accessories, condition, conditionNote, checksIntake, reopenedFromItemId }: Omit<Intake, 'id'>,
  devices: readonly Omit<Intake, 'checksIntake' | 'reopenedFromItemId'>[],
): Pick<Intake, 'accessories' | 'condition' | 'conditionNote'> {
  const wasTried = Object.keys(checksIntake ?? {}).length > 0;
  const former = wasTried ? undefined : devices.find(({ id }) => id === reopenedFromItemId);
  const isAsBefore = sameValue(condition, former?.condition) && conditionNote === former?.conditionNote;
  return {
    accessories: sameValue(accessories, former?.accessories) ? [] : accessories,
    condition: isAsBefore ? [] : condition,
    conditionNote: isAsBefore ? null : conditionNote,
  };
}
