import { mdiImageBrokenVariant } from '@mdi/js';
import { useCallback, useState } from 'react';
import { Icon } from '#core/ui/icon.tsx';
import styles from './picture.module.css';

interface PictureProps {
  /** The bytes, or the address of the picture. */
  source: Uint8Array | string;
  /** Describes the picture for people who cannot see it. */
  label: string;
  /** Fills the box and cuts off the rest, instead of showing the whole picture. */
  cropped?: boolean;
}

/**
 * A picture that fits the box around it. If it cannot be drawn, the box says so.
 *
 *     <div className={styles.thumbnail}><Picture source={photo.bytes} label="Photo 1" cropped /></div>
 */
export function Picture({ source, label, cropped = false }: PictureProps) {
  const [broken, setBroken] = useState<PictureProps['source']>();
  const show = useCallback(
    (image: HTMLImageElement) => {
      const address = typeof source === 'string' ? source : URL.createObjectURL(new Blob([source.slice()]));
      image.src = address;
      return () => URL.revokeObjectURL(address);
    },
    [source],
  );
  if (broken === source) {
    return (
      <div className={styles.icon} role="img" aria-label={label}>
        <Icon path={mdiImageBrokenVariant} size={24} />
      </div>
    );
  }
  return (
    <img
      ref={show}
      className={cropped ? styles.cropped : styles.whole}
      alt={label}
      draggable={false}
      onError={() => setBroken(source)}
    />
  );
}
