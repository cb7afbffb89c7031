import { useEffect, useEffectEvent, useState } from 'react';
import { isTyping } from '#core/ui/fields/is-typing.ts';
import { useGetsKeys } from '#core/ui/page/use-gets-keys.ts';
import { useDelay } from '#core/ui/timers/use-delay.ts';

/** Longer than a barcode scanner holds a key, or waits for the next one, and too short for people. */
const ALONE_MS = 50;
/** A busy machine can hear the next key of a scanner this late. */
const LATE_MS = 400;

/**
 * Shortcuts of a single key. They work while no text field has the focus. A barcode scanner types such keys, too, so a
 * key only counts when it is let go, as people do it, and no other has followed at once.
 *
 *     useCartKeys({ '+': oneMore, '1': payCash });
 */
export function useCartKeys(keys: Readonly<Record<string, () => unknown>>): void {
  const getsKeys = useGetsKeys();
  const [last] = useState({ at: Number.NEGATIVE_INFINITY });
  /** By the position of the key, as Shift can be let go first. */
  const [held] = useState(() => new Map<string, { readonly key: string; readonly at: number }>());
  const run = (key: string) => keys[key]?.();
  const late = useDelay(run, LATE_MS);

  const press = useEffectEvent((event: KeyboardEvent) => {
    const { key, code, timeStamp: at, repeat } = event;
    if (key === 'Shift') return;
    const follows = !repeat && at - last.at < ALONE_MS;
    last.at = at;
    if (follows) {
      held.clear();
      late.cancel();
      return;
    }
    late.finish();
    const isTaken = !event.ctrlKey && !event.altKey && !event.metaKey && Object.hasOwn(keys, key);
    if (!isTaken || isTyping() || !getsKeys(event)) return;
    if (repeat) run(key);
    else held.set(code, { key, at });
  });
  const release = useEffectEvent(({ code, timeStamp }: KeyboardEvent) => {
    const pressed = held.get(code);
    held.delete(code);
    if (!pressed) return;
    if (timeStamp - pressed.at >= ALONE_MS) run(pressed.key);
    else late.start(pressed.key);
  });
  useEffect(() => {
    // Before a dialog that opens meanwhile keeps the next keys to itself.
    const options = { capture: true };
    addEventListener('keydown', press, options);
    addEventListener('keyup', release, options);
    return () => {
      removeEventListener('keydown', press, options);
      removeEventListener('keyup', release, options);
    };
  }, []);
}
