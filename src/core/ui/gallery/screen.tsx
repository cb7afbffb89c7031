import type { ReactNode } from 'react';
import styles from './screen.module.css';

/** A page in the gallery, with the height of a screen. Its width is the available or the given one. */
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
