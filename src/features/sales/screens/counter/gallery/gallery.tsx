/*
 * Shows the parts and used devices for sale as tiles, or a loading, error or empty state in their
 * place. The parts come from one of two sources, the frequent parts or the filtered list, while
 * the devices have a provider of their own. A click runs the tile's own handler first and then
 * bubbles up to the wrapper, which calls `onSell`, so the tiles need not know about it.
 */
import { mdiPackageVariantClosed } from '@mdi/js';
import { inOwnDirection } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { service } from '#core/providers/index.ts';
import { useContainer, useWatch } from '#core/providers/react.tsx';
import { useFilteredList } from '#core/shop/use-filtered-list.ts';
import { Settling } from '#core/ui/actions/settling.tsx';
import { LoadErrorView } from '#core/ui/feedback/load-error-view.tsx';
import { Skeleton } from '#core/ui/feedback/skeleton.tsx';
import { StateView } from '#core/ui/feedback/state-view.tsx';
import { UnlessArriving } from '#core/ui/feedback/unless-arriving.tsx';
import { Rest } from '#core/ui/list/rest.tsx';
import { RowsFound } from '#core/ui/list/rows-found.tsx';
import { usePortion } from '#core/ui/list/use-portion.ts';
import type { PartSummary } from '#features/parts/data/index.ts';
import { useNewPart } from '#features/parts/index.ts';
import type { UsedDevice } from '#features/used-devices/data/index.ts';
import { cartProvider } from '../../../data/cart/cart-provider.ts';
import { devicesForSaleProvider } from '../../../data/gallery/devices-for-sale.ts';
import {
  frequentPartsProvider,
  type GalleryChoice,
  galleryList,
  shownChoiceProvider,
} from '../../../data/gallery/gallery.ts';
import { galleryViewProvider } from '../../../data/gallery/gallery-view.ts';
import { DeviceTile } from './device-tile.tsx';
import styles from './gallery.module.css';
import { PartTile } from './part-tile.tsx';
import * as texts from './texts.ts';

/** The parts and used devices that match the search or the chosen category. */
export function Gallery({ onSell }: { onSell: () => void }) {
  const t = useText();
  const container = useContainer();
  const choice = useWatch(shownChoiceProvider);
  const list = useFilteredList(galleryList);
  const frequent = useWatch(frequentPartsProvider);
  const search = list.filter.search.trim();
  // A search wins over the choice: with text in the filter, the rows come from the filtered list
  // even if the choice is still `frequent`. Spaces alone do not count as a search.
  const isFrequent = !search && choice === 'frequent';
  const { status, data } = isFrequent ? frequent : list.rows;
  const devices = usePortion(200, devicesForSaleProvider);
  // Devices without data count as none, so they do not hold back the parts.
  const { data: used = [], count: usedCount = 0 } = devices;

  // Data is tested before the status, so an error is not shown in place of rows that are there.
  if (!data || !choice) {
    if (status !== 'error')
      return <Skeleton variant="cards" count={12} padding={0} testId="pos-gallery-loading" />;
    // Refreshes only the source that the gallery is showing.
    const retry = () => container.refresh(isFrequent ? frequentPartsProvider : galleryList.rows);
    return <LoadErrorView title={t(texts.notLoaded)} onRetry={retry} testId="pos-gallery-load-error" />;
  }
  if (data.length + used.length === 0) {
    return (
      <UnlessArriving>
        <Nothing search={search} choice={choice} />
      </UnlessArriving>
    );
  }
  // `data` may hold only the first rows, so the total is preferred. With 50 of 120 parts loaded
  // and 3 devices, the count is 123 and not 53. Without totals, the loaded rows are counted.
  const found = (list.totals?.count ?? data.length) + usedCount;
  // One press asks both sources for more. A source that offers no such function is skipped.
  const showMore = () => {
    list.loadMore?.();
    devices.showMore?.();
  };
  return (
    <>
      <RowsFound count={search ? found : undefined} />
      {/* biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: the tiles in it are buttons */}
      <div onClick={onSell} onContextMenu={onSell}>
        {/* A colleague's sale can change what sells best. */}
        <Settling meaning={frequent.data?.map(({ id }) => id).join()}>
          <Tiles parts={data} devices={used} devicesFirst={choice === 'usedDevices'} />
        </Settling>
      </div>
      {!isFrequent && (
        <Rest of={{ data: [...data, ...used], count: found, showMore }} testId="pos-show-more" />
      )}
    </>
  );
}

/** The gallery only follows the prices of the cart. Otherwise it would be drawn again after each tap. */
const cartTierProvider = service('cartTier', (ref) => ref.watch(cartProvider).tier);
const cartCurrencyProvider = service('cartCurrency', (ref) => ref.watch(cartProvider).currency);

interface TilesProps {
  parts: readonly PartSummary[];
  devices: readonly UsedDevice[];
  devicesFirst: boolean;
}

/**
 * Only the parts need the cart's tier and currency, as a device brings its own asking price. The
 * two lists stay separate arrays, so React compares keys within each one, and a part and a device
 * with the same id do not clash.
 */
function Tiles({ parts, devices, devicesFirst }: TilesProps) {
  const view = useWatch(galleryViewProvider);
  const prices = { tier: useWatch(cartTierProvider), currency: useWatch(cartCurrencyProvider) };
  const ofParts = parts.map((part) => <PartTile key={part.id} part={part} view={view} {...prices} />);
  const ofDevices = devices.map((device) => <DeviceTile key={device.id} device={device} view={view} />);
  return <div className={styles[view]}>{devicesFirst ? [ofDevices, ofParts] : [ofParts, ofDevices]}</div>;
}

function Nothing({ search, choice }: { search: string; choice: GalleryChoice }) {
  const t = useText();
  // Called at each render because it is a hook, although the action is offered in one case only.
  const add = useNewPart({ testId: 'pos-new-part' });
  // The fixed choices are themselves the keys of this table. A chosen category is an object, so it
  // goes by the key `category`.
  const title = {
    frequent: texts.nothingSold,
    all: texts.nothingToSell,
    usedDevices: texts.noDevices,
    category: texts.emptyCategory,
  }[typeof choice === 'string' ? choice : 'category'];
  // A search without results names the search, whatever the choice is. The hint to add parts, and
  // its button if there is one, appear only when everything is chosen and nothing was searched
  // for, because only then is there nothing at all to sell.
  return (
    <StateView
      icon={mdiPackageVariantClosed}
      title={search ? t(texts.nothingFound, { search: inOwnDirection(search) }) : t(title)}
      {...(!search && choice === 'all' && { message: t(texts.addPartsFirst), ...(add && { action: add }) })}
      actionVariant="outline"
      testId="pos-gallery-empty"
    />
  );
}
