import { isTyping } from '../fields/is-typing.ts';
import { WedgeReader } from './wedge-reader.ts';

interface Hearer {
  /** Whether a key may belong to a code for this listener. */
  hears?: (event: KeyboardEvent) => boolean;
  onScan: (code: string, isInFigures: boolean) => void;
}

/**
 * Listens for a barcode scanner that works as a keyboard, until the returned function is called. A code that is scanned into a
 * text field stays there, as it may be an invoice number. A field for an amount or quantity gets its old value back.
 */
export function hearScanner({ hears, onScan }: Hearer): () => void {
  const reader = new WedgeReader();
  let before = '';
  const press = (event: KeyboardEvent) => {
    const figures = figuresAt(event.target);
    if (event.repeat || (isTyping() && !figures) || hears?.(event) === false) return;
    const code = reader.press(event);
    if (figures && reader.begun === event.key) before = figures.value;
    if (code === undefined) return;
    // Another listener may have handled the code first, and changed the figures.
    if (figures && !event.defaultPrevented) putBack(figures, before);
    // The Enter at the end of a code must neither save a form nor press the focused button.
    event.preventDefault();
    event.stopPropagation();
    onScan(code, figures !== undefined);
  };
  addEventListener('keydown', press, { capture: true });
  return () => removeEventListener('keydown', press, { capture: true });
}

function figuresAt(target: EventTarget | null): HTMLInputElement | undefined {
  return target instanceof HTMLInputElement && target.matches('[data-figures]') ? target : undefined;
}

/** Sets the value as if it had been typed, so that React notices. */
function putBack(field: HTMLInputElement, text: string): void {
  Reflect.set(HTMLInputElement.prototype, 'value', text, field);
  field.dispatchEvent(new Event('input', { bubbles: true }));
}
