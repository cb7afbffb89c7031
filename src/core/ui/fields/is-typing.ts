export type TextControl = HTMLInputElement | HTMLTextAreaElement;

const textFields = 'textarea, input:not([type=checkbox], [type=radio], [type=button])';

/** The text field that has the focus and receives the keys. */
export function focusedTextField(): TextControl | undefined {
  const focused = document.activeElement;
  return focused?.matches(textFields) ? (focused as TextControl) : undefined;
}

export function isTyping(): boolean {
  return focusedTextField() !== undefined;
}
