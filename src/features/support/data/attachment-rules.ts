/** How many files one message takes. */
export const MOST_FILES = 3;
/** Of one file. */
export const MOST_BYTES = 5 * 1_048_576;

/** Screenshots and documents, by the ends of their names. */
export const fileTypes = ['.jpg', '.jpeg', '.png', '.webp', '.pdf'];

export function isAttachable(name: string): boolean {
  return fileTypes.some((end) => name.toLowerCase().endsWith(end));
}
