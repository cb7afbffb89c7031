import type { DocBlock } from '#documents/document.ts';

/** The opened pictures of a document, by their files. */
export type Pictures = ReadonlyMap<Uint8Array, ImageBitmap>;

export async function openPictures(blocks: readonly DocBlock[]): Promise<Pictures> {
  const files = blocks.flatMap((block) => (block.kind === 'logo' ? [block.image] : []));
  return new Map(
    await Promise.all(files.map(async (file) => [file, await createImageBitmap(new Blob([file]))] as const)),
  );
}
