const textFields = 'textarea, [contenteditable], input:not([type=checkbox], [type=radio], [type=button])';

/** Whether the focus is in a text field, which then gets the keys. */
export function isTyping(): boolean {
  return document.activeElement?.closest(textFields) != null;
}
