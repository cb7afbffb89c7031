import { type RefObject, useEffect, useRef } from 'react';
import styles from './sideways-scrollbar.module.css';

interface SidewaysScrollbarProps {
  table: RefObject<HTMLElement | null>;
  /** The least width of its columns together, as CSS. */
  width: string;
}

/**
 * The scrollbar of a table that scrolls with its page. It stays at the foot of the window: the table's own one would be below
 * its last row, out of sight. Touch devices need none.
 */
export function SidewaysScrollbar({ table, width }: SidewaysScrollbarProps) {
  const bar = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const scrolled = table.current!;
    const follow = () => {
      bar.current!.scrollLeft = scrolled.scrollLeft;
    };
    scrolled.addEventListener('scroll', follow, { passive: true });
    return () => scrolled.removeEventListener('scroll', follow);
  }, [table]);
  return (
    <div
      ref={bar}
      className={styles.bar}
      aria-hidden="true"
      onScroll={({ currentTarget }) => {
        table.current!.scrollLeft = currentTarget.scrollLeft;
      }}
    >
      <div style={{ width }} />
    </div>
  );
}
