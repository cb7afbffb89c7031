/*
 * Gets one photo from the user by one of two routes that both end in a PickedFile. takePhoto hands
 * over to pickPictures where the browser supports capture, and otherwise opens CameraPage in a
 * modal and waits for its result. There, a frame of the live video or a file from the device is
 * passed to close, which ends the wait.
 */
import { mdiCamera, mdiImageOutline } from '@mdi/js';
import { useState } from 'react';
import { useText } from '#core/l10n/language.ts';
import { text } from '#core/l10n/text.ts';
import type { Container } from '#core/providers/index.ts';
import { useContainer } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { useAction } from '#core/ui/actions/use-action.ts';
import { ModalScaffold } from '#core/ui/modal/modal-scaffold.tsx';
import { useClose } from '#core/ui/modal/modal-scope.ts';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { CameraView } from '#core/ui/scan/camera-view.tsx';
import type { PickedFile } from '../images/prepare-image.ts';
import { pickPictures } from './pick-pictures.ts';
import styles from './take-photo.module.css';

export const takePhotoLabel = text('Prendre une photo', 'Take a photo', 'التقاط صورة');
const choosePhoto = text('Choisir une photo', 'Choose a photo', 'اختيار صورة');
const withoutCamera = text(
  'Choisissez une photo sur cet appareil.',
  'Choose a photo on this device.',
  'اختر صورة من هذا الجهاز.',
);

/**
 * Takes one photo, with a phone's camera app, or in a view of our own on other devices. Undefined if the user cancels. Must be
 * called directly from a tap.
 *
 *     const photo = await takePhoto(container);
 */
export async function takePhoto(container: Container): Promise<PickedFile | undefined> {
  // Only browsers that can open a phone's camera app have this property.
  if ('capture' in HTMLInputElement.prototype) return (await pickPictures(container, { camera: true }))[0];
  return showModal<PickedFile>(container, <CameraPage />, { size: 'l' });
}

/**
 * The main button has no handler until CameraView hands over its video element, so without a
 * camera only choosing a file is left.
 */
function CameraPage() {
  const t = useText();
  const container = useContainer();
  const close = useClose<PickedFile>();
  const [video, setVideo] = useState<HTMLVideoElement>();
  // Runs pictureOf on the video and passes its result to close; busy covers the encoding in
  // between.
  const take = useAction(pictureOf, close);
  const choose = async () => {
    // The list is empty if the user cancels or the image is unreadable. The modal then stays open
    // for another try.
    const [picture] = await pickPictures(container);
    if (picture) close(picture);
  };
  return (
    <ModalScaffold
      title={t(takePhotoLabel)}
      primaryLabel={t(takePhotoLabel)}
      primaryIcon={mdiCamera}
      busy={take.busy}
      onPrimary={video && (() => take.run(video))}
      actions={
        <IntentButton
          label={t(choosePhoto)}
          icon={mdiImageOutline}
          intent="neutral"
          variant="outline"
          onPress={choose}
          testId="take-photo.choose"
        />
      }
      testIds={{ primary: 'take-photo.take' }}
    >
      <div className={styles.camera}>
        <CameraView onVideo={setVideo} withoutCamera={t(withoutCamera)} />
      </div>
    </ModalScaffold>
  );
}

/** The present picture of the video. */
async function pictureOf(video: HTMLVideoElement): Promise<PickedFile> {
  // Sized by the stream's own pixels, not by the element on screen: a 1280 × 720 stream gives a
  // 1280 × 720 photo, however small the preview is.
  const canvas = new OffscreenCanvas(video.videoWidth, video.videoHeight);
  canvas.getContext('2d')?.drawImage(video, 0, 0);
  const blob = await canvas.convertToBlob({ type: 'image/jpeg', quality: 0.9 });
  // The type comes from the blob, since a browser that cannot encode the requested type falls back
  // to PNG.
  return { bytes: new Uint8Array(await blob.arrayBuffer()), mime: blob.type };
}
