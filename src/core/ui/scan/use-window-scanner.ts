import { useEffect, useEffectEvent } from 'react';
import type { Container } from '#core/providers/index.ts';
import { useContainer } from '#core/providers/react.tsx';
import { focusedTextField, type TextControl } from '../fields/is-typing.ts';
import { openModalsProvider } from '../modal/open-modals.ts';
import { codeHearersProvider, hasScannerProvider, hearerOf } from './code-hearers.ts';
import { WedgeReader } from './wedge-reader.ts';

/**
 * Hears the barcode scanner for the whole window, wherever its keys go: a dialog that opens or closes meanwhile would cut a code
 * in two. What people type reaches its field at once. Only when a code is complete, the fields that it was typed into get their
 * text back, and whoever waits for codes gets it (`useScanner`). `onUnexpected` gets the code if nobody does.
 */
export function useWindowScanner(onUnexpected: (code: string) => unknown): void {
  const container = useContainer();
  const unexpected = useEffectEvent((code: string) => onUnexpected(code));
  useEffect(() => hearScanner(container, (code) => unexpected(code)), [container]);
}

function hearScanner(container: Container, unexpected: (code: string) => unknown): () => void {
  const reader = new WedgeReader();
  /** Where the keys of this code went, with the text that was there before. */
  const places = new Map<TextControl | undefined, string | undefined>();

  function press(event: KeyboardEvent): void {
    if (event.repeat) return;
    const field = focusedTextField();
    const { begun } = reader;
    const code = reader.press(event);
    if (code !== undefined) {
      take(code, field, event);
      return;
    }
    if (reader.begun !== begun) places.clear();
    if (reader.begun.length > 0 && !places.has(field)) places.set(field, field?.value);
    // A blank would press the focused button.
    if (event.key === ' ' && reader.begun.length > 1 && !field) hold(event);
  }

  function take(code: string, field: TextControl | undefined, enter: KeyboardEvent): void {
    container.set(hasScannerProvider, true);
    const modal = container.read(openModalsProvider).findLast(({ phase }) => phase === 'open')?.id;
    const hearer = hearerOf(container.read(codeHearersProvider), { focused: document.activeElement, modal });
    const isWhole = places.size === 1 && places.has(field);
    if (field && isWhole && !hearer?.within && keepsCodes(field, modal)) {
      // It may be an invoice number. In a text of several lines, the next one begins.
      if (field instanceof HTMLTextAreaElement) enter.stopImmediatePropagation();
      else hold(enter);
      return;
    }
    hold(enter);
    for (const [typedInto, before] of places) {
      if (typedInto && before !== undefined) putBack(typedInto, before);
    }
    if (hearer) hearer.take(code);
    else if (!modal && !field?.matches(withoutCodes)) unexpected(code);
  }

  const release = (event: KeyboardEvent) => reader.release(event);
  addEventListener('keydown', press, { capture: true });
  addEventListener('keyup', release, { capture: true });
  return () => {
    removeEventListener('keydown', press, { capture: true });
    removeEventListener('keyup', release, { capture: true });
  };
}

/** Amounts, names and phone numbers: what is scanned while the cursor is there was meant for something else. */
const withoutCodes = '[data-figures], [data-codes=false]';

/** The cursor may have been put into a dialog's field by the dialog itself, so only some of them keep what is scanned. */
function keepsCodes(field: TextControl, modal: string | undefined): boolean {
  return field.matches(modal ? '[data-codes=true]' : `:not(${withoutCodes})`);
}

function hold(event: Event): void {
  event.preventDefault();
  event.stopImmediatePropagation();
}

/** Sets the text as if it had been typed, so that React notices. */
function putBack(field: TextControl, text: string): void {
  if (field.value === text) return;
  Reflect.set(Object.getPrototypeOf(field), 'value', text, field);
  field.dispatchEvent(new Event('input', { bubbles: true }));
}
