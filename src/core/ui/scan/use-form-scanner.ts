import { useEffect, useEffectEvent } from 'react';
import { isTyping } from '../fields/is-typing.ts';
import { useGetsKeys } from '../page/use-gets-keys.ts';
import { WedgeReader } from './wedge-reader.ts';

/**
 * Hears a barcode scanner in a form that is filled by scanning, on a page or in a dialog, wherever the focus is. A quantity
 * or an amount that it typed into gets back what it was. A text keeps its code: it may be the number of an invoice.
 */
export function useFormScanner(onScan: ((code: string) => void) | undefined): void {
  const getsKeys = useGetsKeys();
  const scanned = useEffectEvent((code: string) => onScan?.(code));
  const isHeard = useEffectEvent((event: KeyboardEvent) => onScan && !event.repeat && getsKeys(event));
  useEffect(() => {
    const reader = new WedgeReader();
    let before = '';
    const press = (event: KeyboardEvent) => {
      const field = numberField(event.target);
      if ((isTyping() && !field) || !isHeard(event)) return;
      const code = reader.press(event.key, event.timeStamp);
      if (field && reader.begun.length === 1) before = field.value;
      if (code === undefined) return;
      // Nobody else may take this Enter for one that saves.
      event.preventDefault();
      event.stopPropagation();
      if (field) putBack(field, before);
      scanned(code);
    };
    addEventListener('keydown', press, { capture: true });
    return () => removeEventListener('keydown', press, { capture: true });
  }, []);
}

function numberField(target: EventTarget | null): HTMLInputElement | undefined {
  const isOne = target instanceof HTMLInputElement && ['numeric', 'decimal'].includes(target.inputMode);
  return isOne ? target : undefined;
}

/** As if somebody had typed it: React hears of no value that is set on the element itself. */
function putBack(field: HTMLInputElement, text: string): void {
  Reflect.set(HTMLInputElement.prototype, 'value', text, field);
  field.dispatchEvent(new Event('input', { bubbles: true }));
}
