import { ExplainedError } from '#core/l10n/explained-error.ts';
import { text } from '#core/l10n/text.ts';
import type { Container } from '#core/providers/index.ts';
import { showFailure } from '#core/ui/feedback/show-failure.ts';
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
 * a tap. Of one that cannot be used they are told.
 *
 *     const photos = await pickPictures(container, { multiple: true });
 */
export async function pickPictures(container: Container, options: PickOptions = {}): Promise<PickedFile[]> {
  const files = await pickFiles({ accept: 'image/*', ...options });
  const render = container.read(renderImageProvider);
  const pictures = await Promise.all(
    files.map(async (file) => {
      const bytes = new Uint8Array(await file.arrayBuffer());
      return limitSize(render, { bytes, mime: file.type || 'image/jpeg' });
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
