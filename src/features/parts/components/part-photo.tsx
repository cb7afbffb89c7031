import { mdiImageOutline } from '@mdi/js';
import { Photo } from '#core/files/pictures/photo.tsx';
import { Thumbnail } from '#core/files/pictures/thumbnail.tsx';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';

const photoOf = text('Photo de la pièce', 'Part photo', 'صورة القطعة');

interface PartPhotoProps {
  /** The id of the photo. Null if the part has none. */
  id: string | null;
  /** The width and height in pixels. */
  size: number;
  testId?: string;
}

export function PartPhoto({ id, size, testId }: PartPhotoProps) {
  const t = useText();
  return (
    <Thumbnail size={size} icon={mdiImageOutline} testId={testId}>
      {id !== null && <Photo id={id} variant="thumb" label={t(photoOf)} />}
    </Thumbnail>
  );
}
