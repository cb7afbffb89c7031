import { mdiCamera, mdiCloseCircle } from '@mdi/js';
import type { PickedFile } from '#core/files/images/prepare-image.ts';
import { Picture } from '#core/files/pictures/picture.tsx';
import { useText } from '#core/l10n/language.ts';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { FieldGroup } from '#core/ui/fields/field-group.tsx';
import { Icon } from '#core/ui/icon.tsx';
import styles from './photo-strip.module.css';
import { addPhotos, photoNumber, removePhoto, takePhotos } from './texts.ts';

const MOST_PHOTOS = 10;

interface PhotoStripProps {
  /** Begins the test id of each control. */
  keyPrefix: string;
  photos: readonly PickedFile[];
  onAdd: () => unknown;
  onRemove: (photo: PickedFile) => void;
}

/** What a device looked like when it came in. */
export function PhotoStrip({ keyPrefix, photos, onAdd, onRemove }: PhotoStripProps) {
  const t = useText();
  return (
    <FieldGroup label={t(takePhotos)}>
      {photos.map((photo, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: two photos can be the same, and hold no state
        <div key={index} className={styles.photo} data-testid={`${keyPrefix}-photo-${index}`}>
          <Picture source={photo.bytes} label={t(photoNumber, { n: index + 1 })} cropped />
          <button
            type="button"
            className={styles.remove}
            aria-label={t(removePhoto)}
            title={t(removePhoto)}
            onClick={() => onRemove(photo)}
          >
            <Icon path={mdiCloseCircle} size={20} />
          </button>
        </div>
      ))}
      {photos.length < MOST_PHOTOS && (
        <IntentButton
          label={t(addPhotos)}
          icon={mdiCamera}
          variant="outline"
          onPress={onAdd}
          testId={`${keyPrefix}-photo-add`}
        />
      )}
    </FieldGroup>
  );
}
