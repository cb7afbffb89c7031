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

/** Most phones take photos of less than this, in bytes. */
const LIGHT_PHOTO = 8 * 1_048_576;

/**
 * Reduces a very large photo to a useful size: a form with ten of them would be slow. Others can be shown at once. Undefined
 * for files that the server would refuse: empty ones, and large ones that this browser cannot reduce.
 */
export async function limitSize(render: RenderImage, picked: PickedFile): Promise<PickedFile | undefined> {
  const { bytes, mime } = picked;
  if (bytes.length > 0 && bytes.length < LIGHT_PHOTO) return picked;
  const type = mime === 'image/png' ? mime : 'image/jpeg';
  const image = await render({ bytes, formats: [{ longerSide: 2400, type, quality: 0.9 }] });
  if (!image && (bytes.length === 0 || bytes.length > LARGEST_FILE)) return undefined;
  const [smaller] = image?.versions ?? [];
  return smaller && smaller.width < image!.width ? { bytes: smaller.bytes, mime: type } : picked;
}

/** Some servers send the whole photo in place of its thumbnail, which would make lists slow. So it is reduced here. */
export async function asThumbnail(render: RenderImage, bytes: Bytes): Promise<Bytes> {
  if (bytes.length < 64_000) return bytes;
  const image = await render({ bytes, formats: [thumbnail] });
  return image?.versions[0]?.bytes ?? bytes;
}
