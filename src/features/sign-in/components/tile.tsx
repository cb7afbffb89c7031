import type { ReactNode } from 'react';
import { UserText } from '#core/ui/list/user-text.tsx';
import styles from './tile.module.css';

interface TileProps {
  title: string;
  subtitle?: string | undefined;
  start?: ReactNode;
  end?: ReactNode;
  /** For one of several that stays chosen. */
  selected?: boolean;
  /** Without it the tile cannot be pressed. */
  onPress?: (() => unknown) | undefined;
  testId?: string;
}

/** One of a few large things to choose from, as wide as the page. */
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
