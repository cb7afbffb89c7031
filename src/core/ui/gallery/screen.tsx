import type { ReactNode } from 'react';
import styles from './screen.module.css';

/** A page in the gallery: as wide as there is room, or as wide as told, and as high as a screen. */
export function Screen({
  width,
  height = 560,
  children,
}: {
  width?: number;
  height?: number;
  children: ReactNode;
}) {
  return (
    <div className={styles.screen} style={{ width, height }}>
      {children}
    </div>
  );
}
