import { useEffect, useEffectEvent, useState } from 'react';
import { isTyping } from '#core/ui/fields/is-typing.ts';
import { useGetsKeys } from '#core/ui/page/use-gets-keys.ts';
import { useDelay } from '#core/ui/timers/use-delay.ts';

/** Longer than a barcode scanner takes from key to key, and too short to be noticed. */
const ALONE_MS = 50;

/**
 * Single keys that do something while nobody types into a field. What a barcode scanner types are no such keys, though it
 * begins with one: a key counts once no other follows it at once.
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
    // The one before was alone, even if a busy machine is late with it.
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
