/** What somebody typed, as an optional column stores it: without the blanks around it, and null when nothing is left. */
export function trimToNull(text: string | null | undefined): string | null {
  return text?.trim() || null;
}
