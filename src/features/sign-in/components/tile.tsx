import type { ReactNode } from 'react';
import { UserText } from '#core/ui/list/user-text.tsx';
import styles from './tile.module.css';

interface TileProps {
  title: string;
  subtitle?: string | undefined;
  start?: ReactNode;
  end?: ReactNode;
  /** Whether it is chosen, if it is one of several options. */
  selected?: boolean;
  /** If undefined, the tile cannot be pressed. */
  onPress?: (() => unknown) | undefined;
  testId?: string;
}

/** A large option, as wide as the page. */
export function Tile({ title, subtitle, start, end, selected, onPress, testId }: TileProps) {
  return (
    <button
      type="button"
      className={selected ? `${styles.tile} ${styles.selected}` : styles.tile}
      aria-pressed={selected}
      disabled={!onPress}
      onClick={onPress}
      data-testid={testId}
    >
      {start}
      <span className={styles.words}>
        <span className={styles.title}>
          <UserText>{title}</UserText>
        </span>
        {subtitle && <span className={styles.subtitle}>{subtitle}</span>}
      </span>
      {end}
    </button>
  );
}
