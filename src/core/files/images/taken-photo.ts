import type { PreparedFile } from './prepare-image.ts';

/** A photo in a form, with the id under which it will be stored. Saving it twice still stores one photo. */
export interface TakenPhoto extends PreparedFile {
  readonly id: string;
}

/** The photos in a form's draft, except for those whose bytes were lost. */
export function photosIn(stored: unknown): TakenPhoto[] {
  const photos: readonly Partial<TakenPhoto>[] = Array.isArray(stored) ? stored : [];
  return photos.filter((photo): photo is TakenPhoto => photo.bytes instanceof Uint8Array);
}
