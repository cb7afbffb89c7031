import type { PreparedFile } from './prepare-image.ts';

/** A photo of a form, with the id that it will have: saved twice, it is still one photo. */
export interface TakenPhoto extends PreparedFile {
  readonly id: string;
}

/** The photos of a form that was left, without those whose bytes were lost. */
export function photosIn(stored: unknown): TakenPhoto[] {
  const photos: readonly Partial<TakenPhoto>[] = Array.isArray(stored) ? stored : [];
  return photos.filter((photo): photo is TakenPhoto => photo.bytes instanceof Uint8Array);
}
