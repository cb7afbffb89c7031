import { useEffect, useRef } from 'react';
import styles from './page-picture.module.css';

/** Shows a drawn page at the available width. */
export function PagePicture({ picture }: { picture: HTMLCanvasElement }) {
  const place = useRef<HTMLDivElement>(null);
  useEffect(() => place.current?.replaceChildren(picture), [picture]);
  return <div ref={place} className={styles.page} />;
}
