import { isTyping } from '../fields/is-typing.ts';
import { WedgeReader } from './wedge-reader.ts';

interface Hearer {
  /** Whether a key may belong to a code that is meant for this one. */
  hears?: (event: KeyboardEvent) => boolean;
  onScan: (code: string, isInFigures: boolean) => void;
}

/**
 * Hears a barcode scanner that works as a keyboard until the function that it gives is called. What is scanned into a text
 * stays there: it may be the number of an invoice. An amount or a quantity gets back what it was.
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
    // Somebody else may have heard it first, and changed them since.
    if (figures && !event.defaultPrevented) putBack(figures, before);
    // Nobody else may take this Enter for one that saves, or for a press on what has the focus.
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

/** As if somebody had typed it: React hears of no value that is set on the element itself. */
function putBack(field: HTMLInputElement, text: string): void {
  Reflect.set(HTMLInputElement.prototype, 'value', text, field);
  field.dispatchEvent(new Event('input', { bubbles: true }));
}
