const textFields = 'textarea, [contenteditable], input:not([type=checkbox], [type=radio], [type=button])';

/** Whether a text field has the focus and receives the keys. */
export function isTyping(): boolean {
  return document.activeElement?.closest(textFields) != null;
}
