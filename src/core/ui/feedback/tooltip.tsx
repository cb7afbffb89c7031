import { cloneElement, type ReactElement } from 'react';

/**
 * Explains a control when the pointer or the keyboard focus is on it. Screen readers don't read it, so the control also needs
 * a name. A line break in the text starts a new line.
 *
 *     <Tooltip text={t(texts.print)}><button aria-label={t(texts.print)}>…</button></Tooltip>
 */
export function Tooltip({ text, children }: { text: string; children: ReactElement<object> }) {
  return cloneElement(children, { 'data-tooltip': text } as object);
}
