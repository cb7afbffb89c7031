import { cloneElement, type ReactElement } from 'react';

/**
 * Says in words what a control does, under the pointer or the keyboard's focus. Only for the eye: the control needs
 * a name of its own. A line break in the text starts a new line.
 *
 *     <Tooltip text={t(texts.print)}><button aria-label={t(texts.print)}>…</button></Tooltip>
 */
export function Tooltip({ text, children }: { text: string; children: ReactElement<object> }) {
  return cloneElement(children, { 'data-tooltip': text } as object);
}
