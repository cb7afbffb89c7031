import { mdiCamera, mdiCloseCircle } from '@mdi/js';
import { useLayoutEffect, useRef } from 'react';
import { newId } from '#core/data/new-id.ts';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import { useContainer } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { Announced } from '#core/ui/announced.tsx';
import { FieldGroup } from '#core/ui/fields/field-group.tsx';
import { Icon } from '#core/ui/icon.tsx';
import { prepareImage } from '../images/prepare-image.ts';
import { renderImageProvider } from '../images/render-image.ts';
import type { TakenPhoto } from '../images/taken-photo.ts';
import styles from './photos-field.module.css';
import { Picture } from './picture.tsx';
import { takePhoto, takePhotoLabel } from './take-photo.tsx';

const addPhotos = text('Ajouter des photos', 'Add photos', 'إضافة صور');
const photoNumber = text('Photo {n}', 'Photo {n}', 'صورة {n}');
const removePhoto = text('Retirer la photo {n}', 'Remove photo {n}', 'إزالة الصورة {n}');

interface PhotosFieldProps {
  label: string;
  value: readonly TakenPhoto[];
  onChange: (photos: readonly TakenPhoto[]) => void;
  most?: number;
  required?: boolean;
  error?: string | undefined;
  /** The first part of the test ids. */
  testId: string;
}

/**
 * Takes photos for a form. `AttachmentStore.seal` stores them when the form is saved.
 *
 *     <PhotosField {...form.field('idPhotos')} label={t(texts.idPhoto)} most={1} required testId="id-photo" />
 */
export function PhotosField(props: PhotosFieldProps) {
  const { label, value: photos, onChange, most = 10, required, error, testId } = props;
  const t = useText();
  const container = useContainer();
  // Read again after each photo, as others may be added or removed while it is prepared.
  const latest = useRef(photos);
  useLayoutEffect(() => {
    latest.current = photos;
  });

  function change(next: readonly TakenPhoto[]): void {
    // The next change may come before this one is drawn, and would undo it.
    latest.current = next;
    onChange(next);
  }

  async function add() {
    const taken = await takePhoto(container);
    if (!taken) return;
    const id = newId();
    change([...latest.current, { ...taken, id }]);
    // Prepared now, so that nobody has to wait when the form is saved.
    const prepared = await prepareImage(container.read(renderImageProvider), taken, 'jpeg');
    change(latest.current.map((photo) => (photo.id === id ? { ...prepared, id } : photo)));
  }

  return (
    <FieldGroup label={label} required={required} error={error}>
      <Announced>{photos.length > 0 ? t(photoNumber, { n: photos.length }) : ''}</Announced>
      {photos.map((photo, index) => (
        <span key={photo.id} className={styles.photo} data-testid={`${testId}-${index}`}>
          <Picture source={photo.bytes} label={t(photoNumber, { n: index + 1 })} cropped />
          <button
            type="button"
            className={styles.remove}
            aria-label={t(removePhoto, { n: index + 1 })}
            title={t(removePhoto, { n: index + 1 })}
            onClick={() => change(latest.current.filter(({ id }) => id !== photo.id))}
          >
            <Icon path={mdiCloseCircle} size={20} />
          </button>
        </span>
      ))}
      {photos.length < most && (
        <IntentButton
          label={t(most === 1 ? takePhotoLabel : addPhotos)}
          icon={mdiCamera}
          variant="outline"
          onPress={add}
          testId={`${testId}-add`}
        />
      )}
    </FieldGroup>
  );
}
