import type { UsedDeviceStatus } from '#core/codes/used-devices.ts';

interface StatusMove {
  readonly from: readonly UsedDeviceStatus[];
  readonly to: UsedDeviceStatus;
  /** Others get a reason only where somebody gives one. */
  readonly needsReason: boolean;
}

/** What can become of a used device beside a sale, which moves it by itself. */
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
