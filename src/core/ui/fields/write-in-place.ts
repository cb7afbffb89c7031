type Input = Pick<HTMLInputElement, 'value' | 'selectionStart' | 'setSelectionRange'>;

/** Rewrites the text of a field without moving the caret. React would put it at the end. */
export function writeInPlace(input: Input, write: (text: string) => string): string {
  const { value: typed, selectionStart } = input;
  const written = write(typed);
  if (written === typed) return written;
  input.value = written;
  if (selectionStart !== null) {
    const caret = write(typed.slice(0, selectionStart)).length;
    input.setSelectionRange(caret, caret);
  }
  return written;
}

/** Undoes what was typed or pasted, and puts the caret back. */
export function takeBack(input: Input, text: string): void {
  const { value: typed, selectionStart } = input;
  input.value = text;
  if (selectionStart === null) return;
  const caret = Math.max(0, selectionStart - typed.length + text.length);
  input.setSelectionRange(caret, caret);
}
