/** A typed text in the form for an optional column: trimmed, and null if nothing is left. */
export function trimToNull(text: string | null | undefined): string | null {
  return text?.trim() || null;
}
