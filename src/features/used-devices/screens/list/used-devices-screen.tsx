/*
 * Shows the page that lists used devices, behind a check that the feature is on and that the
 * member has one of two rights. Inside the check, one filtered list is shared by the filters and
 * the page, which draws it as columns or as cards. The member's permissions then decide which
 * columns exist and whether buying is offered. Opening a device or buying one leads to another
 * path through the navigator.
 */
import { mdiCellphone, mdiPlus } from '@mdi/js';
import { useMemo } from 'react';
import { currentPermissionsProvider } from '#core/auth/session.ts';
import { useText } from '#core/l10n/language.ts';
import { useNavigator } from '#core/navigation/navigator.ts';
import { useWatch } from '#core/providers/react.tsx';
import { deviceCategoriesProvider } from '#core/shop/device-categories.ts';
import { useFilteredList } from '#core/shop/use-filtered-list.ts';
import { fetchedRightsProvider } from '#core/sync/arriving.ts';
import { OnceComplete } from '#core/ui/feedback/unless-arriving.tsx';
import { ListPage } from '#core/ui/list/list-page.tsx';
import { BuybackOnly } from '../../components/buyback-only.tsx';
import { stockFiguresProvider } from '../../data/stock/stock-figures.ts';
import {
  everyUsedDevice,
  usedDeviceCountsProvider,
  usedDeviceList,
  usedDevicesVisitProvider,
} from '../../data/stock/used-device-list.ts';
import { buyDevicePath, usedDevicePath } from '../../paths.ts';
import { buyDevice, notLoaded, usedDevices } from '../../texts.ts';
import { StockTiles } from './stock-tiles.tsx';
import * as texts from './texts.ts';
import { UsedDeviceCard } from './used-device-card.tsx';
import { usedDeviceColumns } from './used-device-columns.tsx';
import { UsedDeviceFilters } from './used-device-filters.tsx';

/** The devices that the shop bought, latest first. */
export function UsedDevicesScreen() {
  // Either right opens the screen. Someone with only `sales.create` can look devices up for a sale
  // but gets no buy button and no seller column.
  const t = useText();
  return (
    <BuybackOnly
      title={t(usedDevices)}
      needsOneOf={['used_devices.manage', 'sales.create']}
      name="used-devices"
    >
      <UsedDevices />
    </BuybackOnly>
  );
}

// Names the data that the screen and its parts draw on. Keep it in step when one of them starts to
// watch another provider.
UsedDevicesScreen.reads = () => [
  fetchedRightsProvider,
  usedDeviceList.rows,
  usedDeviceList.totals,
  usedDeviceCountsProvider,
  stockFiguresProvider,
  deviceCategoriesProvider,
];

/**
 * Kept apart from the screen so that its hooks run only when `BuybackOnly` renders its children.
 */
function UsedDevices() {
  const t = useText();
  const navigator = useNavigator();
  const list = useFilteredList(usedDeviceList);
  const permissions = useWatch(currentPermissionsProvider);
  // One right decides three things below: the buy button, the action in the empty state and the
  // seller column.
  const mayBuy = permissions.has('used_devices.manage');
  // Memoised so that the table gets the same column objects until the permissions change.
  const columns = useMemo(
    () => usedDeviceColumns({ costs: permissions.has('parts.view_buy_price'), sellers: mayBuy }),
    [permissions, mayBuy],
  );
  // The value is not used; watching keeps this provider active for as long as the list is on
  // screen.
  useWatch(usedDevicesVisitProvider);
  const { status, categoryId, purchased } = list.filter;
  // Used twice: as the main button of the page and, with another label, as the action of the empty
  // list.
  const buy = {
    label: t(buyDevice),
    icon: mdiPlus,
    onPress: () => navigator.push(buyDevicePath),
    testId: 'used-device-buy',
  };
  // Clearing is offered only when a category or a period is set, and it keeps the status, because
  // `status` is spread last over the unfiltered state. With a status, a category and a period
  // chosen, only the status remains afterwards. A status alone offers no clearing, since the "All"
  // chip does that.
  return (
    <ListPage
      name="used-devices"
      list={list}
      title={t(usedDevices)}
      shortTitle={t(texts.shortTitle)}
      primary={mayBuy ? buy : undefined}
      searchHint={t(texts.searchHint)}
      canScan
      filters={<UsedDeviceFilters list={list} />}
      onClearFilters={categoryId || purchased ? () => list.change({ ...everyUsedDevice, status }) : undefined}
      totals={
        <OnceComplete compact>
          <StockTiles />
        </OnceComplete>
      }
      columns={columns}
      card={(device) => <UsedDeviceCard device={device} />}
      onOpen={({ id }) => void navigator.push(usedDevicePath(id))}
      empty={{
        icon: mdiCellphone,
        title: t(texts.noDevices),
        message: t(texts.howItWorks),
        action: mayBuy ? { ...buy, label: t(texts.buyFirst) } : undefined,
      }}
      loadFailed={t(notLoaded)}
    />
  );
}
