import type { Container } from '#core/providers/index.ts';
import { pickFiles } from '#platform/pick-files.ts';
import { limitSize, type PickedFile } from '../images/prepare-image.ts';
import { renderImageProvider } from '../images/render-image.ts';

interface PickOptions {
  multiple?: boolean;
  /** Takes one with the camera of the phone. */
  camera?: boolean;
}

/**
 * Asks for pictures among the files of this device; none when the user changes their mind. Must be called right from
 * a tap.
 *
 *     const photos = await pickPictures(container, { multiple: true });
 */
export async function pickPictures(container: Container, options: PickOptions = {}): Promise<PickedFile[]> {
  const files = await pickFiles({ accept: 'image/*', ...options });
  const render = container.read(renderImageProvider);
  return Promise.all(
    files.map(async (file) => {
      const bytes = new Uint8Array(await file.arrayBuffer());
      return limitSize(render, { bytes, mime: file.type || 'image/jpeg' });
    }),
  );
}
