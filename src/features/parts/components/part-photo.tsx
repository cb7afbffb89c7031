import { mdiImageOutline } from '@mdi/js';
import { Photo } from '#core/files/pictures/photo.tsx';
import { Thumbnail } from '#core/files/pictures/thumbnail.tsx';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';

const photoOf = text('Photo de la pièce', 'Part photo', 'صورة القطعة');

interface PartPhotoProps {
  /** The attachment, where the part has a photo. */
  id: string | null;
  /** The side of its square, in pixels. */
  size: number;
  testId?: string;
}

/** What a part looks like, small. */
export function PartPhoto({ id, size, testId }: PartPhotoProps) {
  const t = useText();
  return (
    <Thumbnail size={size} icon={mdiImageOutline} testId={testId}>
      {id !== null && <Photo id={id} variant="thumb" label={t(photoOf)} />}
    </Thumbnail>
  );
}
