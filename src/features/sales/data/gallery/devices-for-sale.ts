import { nothing } from '#core/db/portion.ts';
import { service } from '#core/providers/index.ts';
import { shopQueryBy } from '#core/shop/shop-query.ts';
import { readDevicesForSale, usedDevicesEnabledSetting } from '#features/used-devices/data/index.ts';
import { galleryList } from './gallery.ts';

/** The text by which the gallery searches used devices: empty for all of them, undefined while it shows none. */
const searchedForProvider = service(
  'devicesSearchedFor',
  (ref) => {
    const { search, choice } = ref.watch(galleryList.filter);
    const isShown = search.trim() || choice === 'usedDevices';
    return isShown && ref.watch(usedDevicesEnabledSetting) ? search : undefined;
  },
  { whileWatched: true },
);

export const devicesForSaleProvider = shopQueryBy(
  'devicesForSale',
  nothing,
  async (read, viewer, limit: number, search: string | undefined) =>
    search === undefined ? nothing : readDevicesForSale(read, viewer, { search, limit }),
  { follows: searchedForProvider },
);
