import {
  mdiArrowLeft,
  mdiArrowRight,
  mdiChevronDoubleLeft,
  mdiChevronDoubleRight,
  mdiChevronLeft,
  mdiChevronRight,
} from '@mdi/js';
import styles from './icon.module.css';
import { rem } from './layout/text-size.ts';

/** Icons that point along the reading direction. They are mirrored in Arabic, so that `mdiArrowLeft` always means "back". */
const directional = new Set([
  mdiArrowLeft,
  mdiArrowRight,
  mdiChevronDoubleLeft,
  mdiChevronDoubleRight,
  mdiChevronLeft,
  mdiChevronRight,
]);

/**
 * Draws an icon of `@mdi/js` in the colour of the surrounding text. Screen readers skip it, so its meaning must also be in
 * words.
 */
export function Icon({ path, size = 20 }: { path: string; size?: number }) {
  return (
    <svg
      viewBox="0 0 24 24"
      width={rem(size)}
      height={rem(size)}
      fill="currentColor"
      className={directional.has(path) ? styles.directional : undefined}
      aria-hidden="true"
      focusable="false"
    >
      <path d={path} />
    </svg>
  );
}
