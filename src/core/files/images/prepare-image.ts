import type { Bytes } from '../seal.ts';
import type { ImageFormat, RenderImage } from './render-image.ts';

/** A file in the form in which it was picked, taken or drawn. */
export interface PickedFile {
  readonly bytes: Uint8Array;
  readonly mime: string;
}

/** `jpeg` for photos; `sameType` keeps a PNG as such; `untouched` changes no byte of a signature. */
export type ImageTreatment = 'jpeg' | 'sameType' | 'untouched';

export interface PreparedFile extends PickedFile {
  readonly thumb?: Bytes;
  readonly width?: number;
  readonly height?: number;
}

const thumbnail: ImageFormat = { longerSide: 320, type: 'image/jpeg', quality: 0.75 };

/** Makes a picture as small as its use allows, and adds a thumbnail for lists. Other files stay as they are. */
export async function prepareImage(
  render: RenderImage,
  { bytes, mime }: PickedFile,
  treatment: ImageTreatment,
): Promise<PreparedFile> {
  if (!mime.startsWith('image/')) return { bytes, mime };
  const type = treatment === 'sameType' && mime === 'image/png' ? mime : 'image/jpeg';
  const formats = [thumbnail];
  if (treatment !== 'untouched') formats.push({ longerSide: 1600, type, quality: 0.8 });
  const image = await render({ bytes, formats });
  if (!image) return { bytes, mime };
  const [thumb, full] = image.versions;
  return {
    ...(full ? { ...full, mime: type } : { bytes, mime, width: image.width, height: image.height }),
    ...(thumb && { thumb: thumb.bytes }),
  };
}

/** The largest file that the server accepts, in bytes. */
export const LARGEST_FILE = 20 * 1_048_576;

/**
 * Whether the server would take a picked file once it is prepared: not if it is empty, or large and of a kind that this browser
 * cannot reduce. Photos from a camera are not tried first, as somebody may save the form before that is done.
 */
export async function isUsable(render: RenderImage, { bytes, mime }: PickedFile): Promise<boolean> {
  if (bytes.length <= LARGEST_FILE || mime === 'image/jpeg') return bytes.length > 0;
  return (await render({ bytes, formats: [] })) !== undefined;
}

/** Some servers send the whole photo in place of its thumbnail, which would make lists slow. So it is reduced here. */
export async function asThumbnail(render: RenderImage, bytes: Bytes): Promise<Bytes> {
  if (bytes.length < 64_000) return bytes;
  const image = await render({ bytes, formats: [thumbnail] });
  return image?.versions[0]?.bytes ?? bytes;
}
