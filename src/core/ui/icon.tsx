import {
  mdiArrowLeft,
  mdiArrowRight,
  mdiChevronDoubleLeft,
  mdiChevronDoubleRight,
  mdiChevronLeft,
  mdiChevronRight,
} from '@mdi/js';
import styles from './icon.module.css';

/** These point along the line that is read, so Arabic mirrors them: `mdiArrowLeft` always means "back". */
const directional = new Set([
  mdiArrowLeft,
  mdiArrowRight,
  mdiChevronDoubleLeft,
  mdiChevronDoubleRight,
  mdiChevronLeft,
  mdiChevronRight,
]);

/** Draws an icon of `@mdi/js`, in the colour of the text around it. It is decoration: what it means is said in words. */
export function Icon({ path, size = 20 }: { path: string; size?: number }) {
  return (
    <svg
      viewBox="0 0 24 24"
      width={size}
      height={size}
      fill="currentColor"
      className={directional.has(path) ? styles.directional : undefined}
      aria-hidden="true"
      focusable="false"
    >
      <path d={path} />
    </svg>
  );
}
