import { correctionOf, inRightTime, WRONG_CLOCK_MS } from '#core/sync/clock-change.ts';
import { instant } from '#core/sync/wire.ts';
import type { PushOperation } from './operation.ts';

interface Push {
  /** What the clock that its operations go by showed when they left. */
  readonly clientTime: string | undefined;
  /** When the device was last told the time. */
  readonly since?: number | undefined;
  readonly now: number;
}

/**
 * The operations of a push with all times that they tell by the server's clock, and when they were made. Whatever comes from
 * a device passes here: with a wrong clock, a payment would be missing from its day, and a repair have waited for years.
 */
export function inServerTime(
  operations: readonly PushOperation[],
  { clientTime, since, now }: Push,
): PushOperation[] {
  const behind = now - (instant(clientTime ?? '') ?? now);
  const isWrong = Math.abs(behind) > WRONG_CLOCK_MS;
  return operations.map((operation) => {
    const madeAt = instant(operation.client_ts) ?? now;
    // What came out of a backup was dated by another device's clock.
    const correction = isWrong && !operation.from_backup ? correctionOf(madeAt, { behind, since, now }) : 0;
    return {
      ...operation,
      client_ts: new Date(Math.min(madeAt + correction, now)).toISOString(),
      changes: inRightTime(operation.entity, operation.changes, correction),
    };
  });
}

/** When a device did something, by the server's clock. */
export function madeAtOf(operation: PushOperation, { now }: { readonly now: number }): number {
  return instant(operation.client_ts) ?? now;
}
