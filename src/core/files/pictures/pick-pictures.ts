import { ExplainedError } from '#core/l10n/explained-error.ts';
import { text } from '#core/l10n/text.ts';
import type { Container } from '#core/providers/index.ts';
import { showFailure } from '#core/ui/feedback/show-failure.ts';
import { pickFiles } from '#platform/pick-files.ts';
import { isUsable, type PickedFile } from '../images/prepare-image.ts';
import { renderImageProvider } from '../images/render-image.ts';

interface PickOptions {
  multiple?: boolean;
  /** Takes a new picture with the phone's camera. */
  camera?: boolean;
}

/**
 * Lets the user pick pictures from this device; none if they cancel. They are told about files that cannot be used. Must be
 * called directly from a tap.
 *
 *     const photos = await pickPictures(container, { multiple: true });
 */
export async function pickPictures(container: Container, options: PickOptions = {}): Promise<PickedFile[]> {
  const files = await pickFiles({ accept: 'image/*', ...options });
  const render = container.read(renderImageProvider);
  const pictures = await Promise.all(
    files.map(async (file) => {
      const picture = { bytes: new Uint8Array(await file.arrayBuffer()), mime: file.type || 'image/jpeg' };
      return (await isUsable(render, picture)) ? picture : undefined;
    }),
  );
  const usable = pictures.filter((picture) => picture !== undefined);
  if (usable.length < pictures.length)
    showFailure(container, new ExplainedError('UnreadablePicture', unreadable));
  return usable;
}

const unreadable = text(
  'Cette image est illisible. Choisissez-en une autre.',
  'This image cannot be read. Choose another one.',
  'تعذّرت قراءة هذه الصورة. اختر صورة أخرى.',
);
