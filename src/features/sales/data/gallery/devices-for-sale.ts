import { service } from '#core/providers/index.ts';
import { shopQuery } from '#core/shop/shop-query.ts';
import { listDevicesForSale, usedDevicesEnabledSetting } from '#features/used-devices/data/index.ts';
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

export const devicesForSaleProvider = shopQuery(
  'devicesForSale',
  [],
  async (read, viewer, search: string | undefined) =>
    search === undefined ? [] : listDevicesForSale(read, viewer, search),
  { follows: searchedForProvider },
);
