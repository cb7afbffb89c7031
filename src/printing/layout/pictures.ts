import type { DocBlock } from '#documents/document.ts';

/** The decoded pictures of a document, by their files. Pictures that cannot be decoded are missing. */
export type Pictures = ReadonlyMap<Uint8Array, ImageBitmap>;

export async function openPictures(blocks: readonly DocBlock[]): Promise<Pictures> {
  const pictures = new Map<Uint8Array, ImageBitmap>();
  for (const block of blocks) {
    if (block.kind !== 'logo') continue;
    // A damaged logo must not keep the shop from printing.
    const picture = await createImageBitmap(new Blob([block.image])).catch(() => undefined);
    if (picture) pictures.set(block.image, picture);
  }
  return pictures;
}
