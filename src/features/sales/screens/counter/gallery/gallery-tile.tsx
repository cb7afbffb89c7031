import type { ReactNode } from 'react';
import { useLongPress } from '#core/ui/actions/use-long-press.ts';
import { UserText } from '#core/ui/list/user-text.tsx';
import { VisuallyHidden } from '#core/ui/visually-hidden.tsx';
import type { StockLevel } from '#features/parts/data/index.ts';
import type { GalleryView } from '../../../data/gallery/gallery-view.ts';
import styles from './gallery-tile.module.css';

interface GalleryTileProps {
  name: string;
  picture: ReactNode;
  /** The picture is only a sign in place of a photo, and takes less room. */
  isPlain: boolean;
  stock: string;
  level?: StockLevel | undefined;
  details: string;
  price: string;
  view: GalleryView;
  onSell: () => unknown;
  /** Adds the article after asking for a quantity or a price. */
  onSellAs: () => unknown;
  testId: string;
}

/** An article in the gallery. A tap adds it to the cart; a long press or a right click asks for details first. */
export function GalleryTile(props: GalleryTileProps) {
  const { name, picture, isPlain, stock, level, details, price, view, onSell, onSellAs, testId } = props;
  const { onContextMenu, ...longPress } = useLongPress(onSellAs);
  return (
    <button
      type="button"
      className={`${styles.tile} ${styles[view]}`}
      data-level={level}
      {...longPress}
      onContextMenu={(event) => {
        onContextMenu(event);
        if (event.defaultPrevented) return;
        event.preventDefault();
        onSellAs();
      }}
      onClick={onSell}
      data-testid={testId}
    >
      <span className={isPlain ? `${styles.picture} ${styles.plain}` : styles.picture}>{picture}</span>
      <span className={styles.words}>
        <span className={styles.name}>
          <UserText lines={2}>{name}</UserText>
        </span>
        <span className={styles.details}>
          <span className={styles.stock}>{stock}</span>
          {details}
        </span>
      </span>
      {/* Read in one breath, 2 pieces at 500 DA would be 2 500 DA. */}
      <VisuallyHidden>, </VisuallyHidden>
      <span className={styles.price}>{price}</span>
    </button>
  );
}
