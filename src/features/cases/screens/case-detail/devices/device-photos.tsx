/*
 * Shows the photos of a device as a row of thumbnails under their count, and opens the tapped one
 * in a modal. The list holds only file ids: `Photo` gets the same id with the variant `thumb` in
 * the row and `full` in the viewer.
 */
import { Photo } from '#core/files/pictures/photo.tsx';
import { photoCount } from '#core/l10n/counts/repairs.ts';
import { useText } from '#core/l10n/language.ts';
import { useContainer } from '#core/providers/react.tsx';
import { Note } from '#core/ui/layout/note.tsx';
import { Row } from '#core/ui/layout/stack.tsx';
import { ModalScaffold } from '#core/ui/modal/modal-scaffold.tsx';
import { showModal } from '#core/ui/modal/show-modal.ts';
import { Zoomable } from '#core/ui/zoom/zoomable.tsx';
import styles from './device-photos.module.css';

interface DevicePhotosProps {
  /**
   * The name of the device, used as the title of the viewer.
   */
  name: string;
  /**
   * Goes into the test ids only, to tell the photos of several devices apart.
   */
  itemIndex: number;
  /** The ids of the photos' files. */
  photos: readonly string[];
}

/** The photos that were taken of a device at the intake. A tap opens one in full size. */
export function DevicePhotos({ name, itemIndex, photos }: DevicePhotosProps) {
  const t = useText();
  const container = useContainer();
  const key = `case-item-${itemIndex}-photos`;
  return (
    <div className={styles.photos} data-testid={key}>
      <Note size="m">{t(photoCount, { count: photos.length })}</Note>
      <Row as="ul">
        {photos.map((id, index) => {
          // Numbers the photos from one for the reader, so index 0 ends in 1. The test id below
          // keeps the index from zero.
          const label = `${t(photoCount, { count: 1 })} ${index + 1}`;
          // The id is the React key, so a file may appear only once in the list. The button is
          // named by its `aria-label`, which is why the thumbnail inside gets an empty label.
          return (
            <li key={id}>
              <button
                type="button"
                className={styles.thumbnail}
                aria-label={label}
                onClick={() =>
                  showModal(container, <PhotoViewer title={name} id={id} label={label} />, {
                    size: 'l',
                    fullScreenOnPhone: true,
                  })
                }
                data-testid={`case-item-${itemIndex}-photo-${index}`}
              >
                <Photo id={id} variant="thumb" label="" />
              </button>
            </li>
          );
        })}
      </Row>
    </div>
  );
}

/**
 * The content of the modal. Here the picture carries the label itself, as no button around it
 * does.
 */
function PhotoViewer({ title, id, label }: { title: string; id: string; label: string }) {
  return (
    <ModalScaffold title={title}>
      <div className={styles.viewer}>
        <Zoomable>
          <Photo id={id} variant="full" label={label} />
        </Zoomable>
      </div>
    </ModalScaffold>
  );
}
