import { useLayoutEffect, useState } from 'react';
import { useContainer } from '#core/providers/react.tsx';
import { deviceClockProvider } from '#core/time/clock.ts';
import { useRepeat } from './use-repeat.ts';

/**
 * Counts the seconds until a given time; 0 when it has come, or if there is none.
 *
 *     const wait = useCountdown(lockedUntil);
 *     <IntentButton label={t(signIn)} onPress={wait === 0 ? submit : undefined} />
 */
export function useCountdown(until: number | undefined): number {
  const clock = useContainer().read(deviceClockProvider);
  const [, setTick] = useState(0);
  const left = until === undefined ? 0 : Math.max(0, Math.ceil((until - clock()) / 1000));
  const count = () => setTick((tick) => tick + 1);
  useRepeat(left > 0 ? 1000 : undefined, count);
  // Otherwise a tab that is shown again would start with an outdated number.
  useLayoutEffect(count, []);
  return left;
}
