export const MOST_FILES = 3;
/** The largest size of a file. */
export const MOST_BYTES = 5 * 1_048_576;

/** Screenshots and documents. */
export const fileTypes = ['.jpg', '.jpeg', '.png', '.webp', '.pdf'];

export function isAttachable(name: string): boolean {
  return fileTypes.some((end) => name.toLowerCase().endsWith(end));
}
