import type { ReactNode } from 'react';
import { Icon } from '#core/ui/icon.tsx';
import { rem } from '#core/ui/layout/text-size.ts';
import styles from './thumbnail.module.css';

interface ThumbnailProps {
  /** The length of each side, in pixels. */
  size: number;
  /** Shown while there is no picture. */
  icon: string;
  /** A `Photo` or a `Picture`. */
  children?: ReactNode;
  testId?: string | undefined;
}

/**
 * The small square picture beside a record's name.
 *
 *     <Thumbnail size={40} icon={mdiReceiptTextOutline}>{id && <Photo id={id} variant="thumb" label={t(receipt)} />}</Thumbnail>
 */
export function Thumbnail({ size, icon, children, testId }: ThumbnailProps) {
  return (
    <span
      className={styles.frame}
      style={{ blockSize: rem(size), inlineSize: rem(size) }}
      data-testid={testId}
    >
      {children || <Icon path={icon} size={size / 2} />}
    </span>
  );
}
