import { useEffect, useEffectEvent, useState } from 'react';
import { isTyping } from '#core/ui/fields/is-typing.ts';
import { useGetsKeys } from '#core/ui/page/use-gets-keys.ts';
import { useDelay } from '#core/ui/timers/use-delay.ts';

/** Longer than the time between two keys of a barcode scanner, and too short for people to notice. */
const ALONE_MS = 50;

/**
 * Shortcuts of a single key. They work while no text field has the focus. A barcode scanner types such keys, too, so a
 * key only counts if no other follows at once.
 *
 *     useCartKeys({ '+': oneMore, '1': payCash });
 */
export function useCartKeys(keys: Readonly<Record<string, () => unknown>>): void {
  const getsKeys = useGetsKeys();
  const [last] = useState({ press: Number.NEGATIVE_INFINITY });
  const alone = useDelay((key: string) => keys[key]?.(), ALONE_MS);

  const press = useEffectEvent((event: KeyboardEvent) => {
    const { key, timeStamp, repeat } = event;
    if (key === 'Shift') return;
    const follows = !repeat && timeStamp - last.press < ALONE_MS;
    last.press = timeStamp;
    if (follows) alone.cancel();
    // On a busy machine, the timer for the previous key may be late. No other key followed that one in time, so it
    // counts.
    else alone.finish();
    const isTaken = !event.ctrlKey && !event.altKey && !event.metaKey && Object.hasOwn(keys, key);
    if (follows || !isTaken || isTyping() || !getsKeys(event)) return;
    if (repeat) keys[key]?.();
    else alone.start(key);
  });
  useEffect(() => {
    addEventListener('keydown', press);
    return () => removeEventListener('keydown', press);
  }, []);
}
