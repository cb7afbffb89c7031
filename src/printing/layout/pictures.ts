import type { DocBlock } from '#documents/document.ts';

/** The opened pictures of a document, by their files. One that cannot be opened is missing. */
export type Pictures = ReadonlyMap<Uint8Array, ImageBitmap>;

export async function openPictures(blocks: readonly DocBlock[]): Promise<Pictures> {
  const pictures = new Map<Uint8Array, ImageBitmap>();
  for (const block of blocks) {
    if (block.kind !== 'logo') continue;
    // A shop with a broken logo has customers at the counter all the same.
    const picture = await createImageBitmap(new Blob([block.image])).catch(() => undefined);
    if (picture) pictures.set(block.image, picture);
  }
  return pictures;
}
