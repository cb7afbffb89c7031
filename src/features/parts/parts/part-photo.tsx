import { mdiImageOutline } from '@mdi/js';
import { Photo } from '#core/files/pictures/photo.tsx';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { Icon } from '#core/ui/icon.tsx';
import styles from './part-photo.module.css';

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
    <span className={styles.frame} style={{ blockSize: size, inlineSize: size }} data-testid={testId}>
      {id === null ? (
        <Icon path={mdiImageOutline} size={size / 2} />
      ) : (
        <Photo id={id} variant="thumb" label={t(photoOf)} />
      )}
    </span>
  );
}
