/*
 * Draws a square, decorative busy mark, hidden from screen readers, 20 by default.
 */
import { rem } from '../layout/text-size.ts';
import styles from './spinner.module.css';

export function Spinner({ size = 20 }: { size?: number }) {
  return (
    <span className={styles.spinner} style={{ width: rem(size), height: rem(size) }} aria-hidden="true" />
  );
}
