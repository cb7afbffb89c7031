import { correctionOf, inRightTime, WRONG_CLOCK_MS } from '#core/sync/clock-change.ts';
import { instant } from '#core/sync/wire.ts';
import type { PushOperation } from './operation.ts';

interface Push {
  /** What the device's clock showed when it sent the operations. */
  readonly clientTime: string | undefined;
  /** The device had asked for the time before, so `clientTime` tells only how long the operations were under way. */
  readonly isConfirmed: boolean;
  /** When the device last got the server's time. */
  readonly since?: number | undefined;
  readonly now: number;
}

/**
 * Converts all times in a device's operations to the server's time. Otherwise a payment from a device with a wrong
 * clock would be missing from its day.
 */
export function inServerTime(
  operations: readonly PushOperation[],
  { clientTime, isConfirmed, since, now }: Push,
): PushOperation[] {
  const behind = isConfirmed ? 0 : now - (instant(clientTime ?? '') ?? now);
  const isWrong = Math.abs(behind) > WRONG_CLOCK_MS;
  const change = { behind: isWrong ? behind : 0, since, now };
  return operations.map((operation) => {
    const madeAt = instant(operation.client_ts) ?? now;
    // Operations from a backup were dated by the clock of another device.
    // A clock that is right by now can have been ahead when it dated this.
    const isMisdated = isWrong || madeAt > now + WRONG_CLOCK_MS;
    const correction = isMisdated && !operation.from_backup ? correctionOf(madeAt, change) : 0;
    return {
      ...operation,
      client_ts: new Date(Math.min(madeAt + correction, now)).toISOString(),
      changes: inRightTime(operation.entity, operation.changes, correction),
    };
  });
}

/** When an operation was made, in the server's time. */
export function madeAtOf(operation: PushOperation, { now }: { readonly now: number }): number {
  return instant(operation.client_ts) ?? now;
}
