import { useLayoutEffect, useState } from 'react';
import { useContainer } from '#core/providers/react.tsx';
import { deviceClockProvider } from '#core/time/clock.ts';
import { useRepeat } from './use-repeat.ts';

/**
 * The seconds that are left until a moment, counted down as they pass; 0 once it has come, or where there is none.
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
  // A tab that shows again would begin with what was left when it was hidden.
  useLayoutEffect(count, []);
  return left;
}
