/*
 * Shows the photo a part will have after saving and lets the user take, choose or remove one. The
 * result combines the stored photo with the form's pending change, and each button only reports a
 * new pending value through onChange.
 */
import { mdiCamera, mdiDeleteOutline, mdiImageOutline } from '@mdi/js';
import type { PickedFile } from '#core/files/images/prepare-image.ts';
import { pickPictures } from '#core/files/pictures/pick-pictures.ts';
import { Picture } from '#core/files/pictures/picture.tsx';
import { takePhoto } from '#core/files/pictures/take-photo.tsx';
import { useText } from '#core/l10n/language.ts';
import { remove, replace } from '#core/l10n/messages.ts';
import { useContainer } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { FieldGroup } from '#core/ui/fields/field-group.tsx';
import { Row } from '#core/ui/layout/stack.tsx';
import { PartPhoto } from '../../components/part-photo.tsx';
import styles from './part-photo-field.module.css';
import { photo as texts } from './texts.ts';
import type { TypedPart } from './typed-part.ts';

interface PartPhotoFieldProps {
  /** The id of the stored photo. */
  stored: string | null;
  /**
   * Undefined leaves the stored photo as it is, 'removed' drops it, and a picked file replaces it.
   */
  value: TypedPart['photo'];
  onChange: (photo: TypedPart['photo']) => void;
}

/** Takes or picks a photo of the part. It is sent when the form is saved. */
export function PartPhotoField({ stored, value, onChange }: PartPhotoFieldProps) {
  const t = useText();
  const container = useContainer();
  const picked = value === 'removed' ? undefined : value;
  // A stored photo counts unless it is marked as removed; a picked one counts in any case. With a
  // stored photo and 'removed' this is false, so the placeholder and the choose label appear.
  const hasPhoto = picked !== undefined || (stored !== null && value !== 'removed');
  // Backing out of the camera or the picker yields undefined, which is ignored so that the earlier
  // choice survives. From the picker only the first picture is taken.
  const take = (photo: PickedFile | undefined) => photo && onChange(photo);
  // Spread before the other props, which lets the remove button override the neutral intent with
  // danger.
  const button = { intent: 'neutral', variant: 'outline', size: 'm' } as const;
  // With a stored photo and a picked one, the first press on remove sets undefined and the stored
  // photo returns; the second sets 'removed' and the button disappears. A picked photo is drawn
  // from its own bytes, as it has no id yet.
  return (
    <FieldGroup label={t(texts.title)} helper={t(texts.hint)} testId="part-form-photo">
      {picked ? (
        <div className={styles.picture} data-testid="part-photo-picked">
          <Picture source={picked.bytes} label={t(texts.ofPart)} cropped />
        </div>
      ) : (
        <PartPhoto id={hasPhoto ? stored : null} size={96} />
      )}
      <div className={styles.actions}>
        {t(hasPhoto ? texts.ofPart : texts.none)}
        <Row>
          <IntentButton
            {...button}
            label={t(texts.take)}
            icon={mdiCamera}
            onPress={async () => take(await takePhoto(container))}
            testId="part-photo-camera"
          />
          <IntentButton
            {...button}
            label={t(hasPhoto ? replace : texts.choose)}
            icon={mdiImageOutline}
            onPress={async () => take((await pickPictures(container))[0])}
            testId="part-photo-file"
          />
          {hasPhoto && (
            <IntentButton
              {...button}
              label={t(remove)}
              icon={mdiDeleteOutline}
              intent="danger"
              // Removes the new photo first. Pressed again, it removes the stored one.
              onPress={() => onChange(picked ? undefined : 'removed')}
              testId="part-photo-remove"
            />
          )}
        </Row>
      </div>
    </FieldGroup>
  );
}
