import type { UsedDeviceStatus } from '#core/codes/used-devices.ts';

interface StatusMove {
  readonly from: readonly UsedDeviceStatus[];
  readonly to: UsedDeviceStatus;
  /** A reason is required. For other moves it is optional. */
  readonly needsReason: boolean;
}

/** The moves that a member can make. `sold` is missing, as only a sale gives a device that status. */
export const statusMoves = {
  returnToSeller: { from: ['in_stock', 'reserved'], to: 'returned_to_seller', needsReason: false },
  writeOff: { from: ['in_stock', 'reserved', 'seized'], to: 'written_off', needsReason: true },
  seize: { from: ['in_stock', 'reserved'], to: 'seized', needsReason: true },
  release: { from: ['seized'], to: 'in_stock', needsReason: false },
} as const satisfies Record<string, StatusMove>;

export type StatusMoveName = keyof typeof statusMoves;

export function isMoveOffered(from: UsedDeviceStatus, to: unknown): boolean {
  return Object.values<StatusMove>(statusMoves).some((move) => move.to === to && move.from.includes(from));
}
