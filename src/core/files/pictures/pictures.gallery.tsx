/*
 * Shows the states of Picture, BlurredPicture and Photo side by side, and tries out the two ways
 * of getting a new photo. Pictures draws from fixed sources. PhotosOnTheirWay gives Photo a
 * container of its own, whose attachment store answers from the files table by id. TakingPhotos
 * uses the surrounding container instead, so its camera, file picker and image rendering are the
 * real ones.
 */
import { mdiCamera, mdiImageOutline } from '@mdi/js';
import { type ReactNode, useState } from 'react';
import { ApiError } from '#core/api/api-error.ts';
import { preferencesStoreProvider } from '#core/device/capabilities.ts';
import { useText } from '#core/l10n/language.ts';
import { add, edit } from '#core/l10n/messages.ts';
import { Container, override } from '#core/providers/index.ts';
import { ContainerScope, useContainer } from '#core/providers/react.tsx';
import { IntentButton } from '#core/ui/actions/intent-button.tsx';
import { Sample } from '#core/ui/gallery/sample.tsx';
import { type AttachmentStore, attachmentStoreProvider } from '../attachment-store.ts';
import { type PickedFile, type PreparedFile, prepareImage } from '../images/prepare-image.ts';
import { renderImageProvider } from '../images/render-image.ts';
import { BlurredPicture } from './blurred-picture.tsx';
import { Photo } from './photo.tsx';
import { pickPictures } from './pick-pictures.ts';
import { Picture } from './picture.tsx';
import { takePhoto } from './take-photo.tsx';

/**
 * Twice as wide as high, so that cropped and whole differ in the square Frame: covering 64 × 64
 * takes 128 × 64 with the sides cut off, while fitting inside gives 64 × 32.
 */
const landscape = `data:image/svg+xml,${encodeURIComponent(
  '<svg xmlns="http://www.w3.org/2000/svg" width="400" height="200"><rect width="400" height="200" fill="teal"/><circle cx="200" cy="100" r="80" fill="gold"/></svg>',
)}`;

/** What happens when each of the sample photos is loaded. */
const files: Readonly<Record<string, () => Promise<undefined>>> = {
  // Never settles, so the sample stays in its loading state.
  coming: () => new Promise(() => {}),
  // Rejects, because Photo shows the offline icon only for a file in error whose error
  // isOutOfReach accepts.
  offline: () => Promise.reject(new ApiError('network', 'network_error')),
  // Resolves without bytes. That is neither loading nor an error, so the large view ends at its
  // "not found" message.
  gone: async () => undefined,
};

/**
 * The lone byte 1 is no image, so the browser fires the error event and Picture swaps to its
 * broken icon.
 */
export function Pictures() {
  return (
    <Sample name="filling its box, whole, broken, blurred until it is tapped">
      <Frame>
        <Picture source={landscape} label="" cropped />
      </Frame>
      <Frame>
        <Picture source={landscape} label="" />
      </Frame>
      <Frame>
        <Picture source={new Uint8Array([1])} label="" />
      </Frame>
      <BlurredPicture source={landscape} label="Signature" />
    </Sample>
  );
}

export function PhotosOnTheirWay() {
  const container = useContainer();
  // Built once, in the state initializer: a new container at each render would start every sample
  // load again. Preferences are read from the outer container, so both share one store.
  const [samples] = useState(() => {
    // Only bytesFor is provided. The lookup holds because both lists below take their ids from the
    // keys of files; another id would throw here.
    const store: Pick<AttachmentStore, 'bytesFor'> = { bytesFor: (id) => files[id]!() };
    return new Container([
      override(preferencesStoreProvider, () => container.read(preferencesStoreProvider)),
      override(attachmentStoreProvider, () => store),
    ]);
  });
  return (
    <ContainerScope container={samples}>
      <Sample name="coming, offline, gone">
        {Object.keys(files).map((id) => (
          <Frame key={id}>
            <Photo id={id} variant="thumb" label={id} />
          </Frame>
        ))}
      </Sample>
      <Sample name="the same, seen large" wide>
        {Object.keys(files).map((id) => (
          <Photo key={id} id={id} variant="full" label={id} />
        ))}
      </Sample>
    </ContainerScope>
  );
}

/** Shows photos in the form in which the shop stores them. */
export function TakingPhotos() {
  const t = useText();
  const container = useContainer();
  const [photos, setPhotos] = useState<readonly PreparedFile[]>([]);
  // Prepares the files in parallel but keeps their order. If one fails, the whole call rejects and
  // none of them is added.
  async function keep(files: readonly PickedFile[]) {
    const render = container.read(renderImageProvider);
    const kept = await Promise.all(files.map((file) => prepareImage(render, file, 'jpeg')));
    // Appends to the state of that moment, as another batch may have arrived during preparation.
    setPhotos((all) => [...all, ...kept]);
  }
  return (
    <Sample name="camera, files">
      <IntentButton
        label={t(edit)}
        icon={mdiCamera}
        onPress={async () => {
          const photo = await takePhoto(container);
          if (photo) await keep([photo]);
        }}
        testId="camera"
      />
      <IntentButton
        label={t(add)}
        icon={mdiImageOutline}
        variant="outline"
        onPress={async () => keep(await pickPictures(container, { multiple: true }))}
        testId="files"
      />
      {photos.map(({ bytes, width, height, thumb }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: photos are only added
        <figure key={index}>
          <Frame>
            <Picture source={thumb ?? bytes} label="" cropped />
          </Frame>
          <figcaption>{`${width} × ${height}`}</figcaption>
        </figure>
      ))}
    </Sample>
  );
}

/**
 * Picture and Photo take their size from the box around them, so the samples need one with fixed
 * sides.
 */
function Frame({ children }: { children: ReactNode }) {
  return <div style={{ width: 64, height: 64, overflow: 'hidden', borderRadius: 8 }}>{children}</div>;
}
