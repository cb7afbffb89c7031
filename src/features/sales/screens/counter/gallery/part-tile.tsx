/*
 * Draws one part as a gallery tile and connects it to the sale. The stock level, the price for the
 * cart's tier and the facts under the name are worked out here; GalleryTile does the layout. Of
 * its two actions, onSell adds one piece at once unless the price is open, while onSellAs asks for
 * quantity and price first. Both go through the counter's queue, so quick presses are handled in
 * order.
 */
import { memo } from 'react';
import { partPriceModes, partQualities } from '#core/codes/parts.ts';
import { type PriceTier, priceTierLetters } from '#core/codes/sales.ts';
import { Photo } from '#core/files/pictures/photo.tsx';
import { isolate, joinFacts } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import type { Currency } from '#core/money/currency.ts';
import { useContainer } from '#core/providers/react.tsx';
import { availableQty, type PartSummary, stockLevelOf } from '#features/parts/data/index.ts';
import { isOpenPrice } from '../../../data/cart/cart.ts';
import { counterPrice } from '../../../data/cart/tier-price.ts';
import type { GalleryView } from '../../../data/gallery/gallery-view.ts';
import styles from './gallery-tile.module.css';
import { GalleryTile } from './gallery-tile.tsx';
import { sellPart, sellPartAs } from './sell-part.ts';
import * as texts from './texts.ts';

interface PartTileProps {
  part: PartSummary;
  tier: PriceTier;
  currency: Currency;
  view: GalleryView;
}

export const PartTile = memo(function PartTile({ part, tier, currency, view }: PartTileProps) {
  const t = useText();
  const format = useFormats();
  const container = useContainer();
  const level = stockLevelOf(part);
  // `low` and `ok` share one text, since the tile gets the level separately and can tell them
  // apart by that. A part without a level falls back to `untracked`.
  const stock = {
    out: t(texts.soldOut),
    low: t(texts.inStock, { count: format.quantity(availableQty(part)) }),
    ok: t(texts.inStock, { count: format.quantity(availableQty(part)) }),
    untracked: t(texts.notTracked),
  }[level ?? 'untracked'];
  // The SKU is shown only outside the grid, and the letter of a tier other than retail only inside
  // it.
  const isGrid = view === 'grid';
  return (
    <GalleryTile
      name={part.name}
      picture={
        <>
          {part.photoAttachmentId ? (
            <Photo id={part.photoAttachmentId} variant="thumb" label="" />
          ) : (
            <span aria-hidden="true">{initialsOf(part.name)}</span>
          )}
          {isGrid && tier !== 'retail' && <span className={styles.tier}>{priceTierLetters[tier]}</span>}
        </>
      }
      isPlain={!part.photoAttachmentId}
      stock={stock}
      level={level}
      details={joinFacts([
        !isGrid && part.sku && isolate(part.sku),
        part.quality && t(partQualities.labels[part.quality]),
      ])}
      price={
        isOpenPrice({ part })
          ? t(partPriceModes.labels.open)
          : format.money(counterPrice(part, tier, currency))
      }
      view={view}
      onSell={() => sellPart(container, part)}
      onSellAs={() => sellPartAs(container, part)}
      testId={`pos-item-${part.id}`}
    />
  );
});

/** `CU` for `Câble USB-C`. */
function initialsOf(name: string): string {
  // Trimming comes first because a leading space would otherwise yield an empty first word. Words
  // after the second are dropped, so `Câble USB-C noir` also gives `CU`.
  const words = name.trim().split(/\s+/).slice(0, 2);
  // Spreading splits by code point, so a character made of two UTF-16 units is not cut in half. An
  // empty name yields undefined here, which `join` turns into an empty string.
  return words.map((word) => [...word][0]?.toUpperCase()).join('');
}
