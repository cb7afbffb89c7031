import { useEffect, useEffectEvent } from 'react';
import { useContainer } from '#core/providers/index.ts';
import { isTyping } from '../fields/is-typing.ts';
import { openModalsProvider } from '../modal/open-modals.ts';
import { WedgeReader } from './wedge-reader.ts';

/**
 * Hears a barcode scanner that works as a keyboard, wherever the focus is: but what is scanned into a text field stays
 * there, and what is scanned over an open dialog does nothing.
 *
 *     useWedgeScanner((code) => navigator.push(`/scan?q=${encodeURIComponent(code)}`));
 */
export function useWedgeScanner(onScan: (code: string) => void): void {
  const container = useContainer();
  const scanned = useEffectEvent(onScan);
  useEffect(() => {
    const reader = new WedgeReader();
    const press = (event: KeyboardEvent) => {
      if (event.repeat || isTyping()) return;
      const code = reader.press(event.key, event.timeStamp);
      if (code === undefined) return;
      // Nobody else may take this Enter for a press on what has the focus.
      event.preventDefault();
      event.stopPropagation();
      if (container.read(openModalsProvider).length === 0) scanned(code);
    };
    addEventListener('keydown', press, { capture: true });
    return () => removeEventListener('keydown', press, { capture: true });
  }, [container]);
}
