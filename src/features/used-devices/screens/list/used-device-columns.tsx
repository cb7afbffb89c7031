/*
 * Builds the columns of the device table from two rights that the caller has already worked out.
 * Each column has a `value` that draws the cell and, where sorting makes sense, a `sort` that
 * gives a plain value to compare, so what is shown and what is compared can differ. The small
 * components below the builder draw the cells that need hooks or several parts.
 */
import { usedDeviceStatuses } from '#core/codes/used-devices.ts';
import { listed } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { status } from '#core/l10n/words.ts';
import { Formatted } from '#core/ui/figures/formatted.tsx';
import { MoneyText } from '#core/ui/figures/money-text.tsx';
import { Icon } from '#core/ui/icon.tsx';
import { Row } from '#core/ui/layout/stack.tsx';
import type { Column } from '#core/ui/list/column.ts';
import { UserText } from '#core/ui/list/user-text.tsx';
import { conditionWords } from '../../components/condition-words.ts';
import { maskedIdNumber, sellerSummary } from '../../components/seller-summary.ts';
import { syncIcon } from '../../components/sync-icon.ts';
import { UsedDeviceStatusBadge } from '../../components/used-device-status-badge.tsx';
import { formatImei, type UsedDevice, usedDeviceLabel } from '../../data/stock/used-device.ts';
import { askingPrice, boughtFor, boughtOn, seller, serial } from '../../texts.ts';
import styles from './seller-cell.module.css';
import * as texts from './texts.ts';

/**
 * What the member may see, decided by the caller; nothing in here looks at permissions itself.
 */
interface Sees {
  readonly costs: boolean;
  readonly sellers: boolean;
}

/** The columns of the list. Members who may not see costs or sellers get none for them. */
export function usedDeviceColumns(sees: Sees): readonly Column<UsedDevice>[] {
  // A column that the member may not see becomes `false` in its place, which keeps the order of
  // the others readable. The last line of the function takes these out again.
  const columns: readonly (Column<UsedDevice> | false)[] = [
    {
      key: 'reference',
      title: texts.reference,
      value: (device) => <Reference device={device} />,
      sort: ({ reference }) => reference,
      width: 132,
    },
    {
      key: 'device',
      title: texts.deviceAndCondition,
      value: (device) => <DeviceAndCondition device={device} />,
      // Lower case keeps capitals from deciding the order: "apple" and "Apple" sort as equals.
      sort: (device) => usedDeviceLabel(device).toLowerCase(),
      share: 3,
      minWidth: 160,
    },
    {
      key: 'imei',
      title: serial,
      // The number is forced to run left to right, also on an Arabic page. An empty number leaves
      // the cell blank.
      value: ({ serialImei }) => serialImei && <bdi dir="ltr">{formatImei(serialImei)}</bdi>,
      width: 160,
      desktopOnly: true,
    },
    sees.costs && {
      key: 'purchase',
      title: boughtFor,
      value: ({ purchasePrice }) => <MoneyText amount={purchasePrice} />,
      sort: ({ purchasePrice }) => purchasePrice,
      align: 'end',
      width: 96,
      desktopOnly: true,
    },
    {
      key: 'asking',
      title: askingPrice,
      // Compared with null and not merely tested for truth, so that a price of 0 still shows.
      value: ({ askingPrice }) => askingPrice !== null && <MoneyText amount={askingPrice} />,
      sort: ({ askingPrice }) => askingPrice,
      align: 'end',
      width: 104,
    },
    {
      key: 'status',
      title: status,
      value: ({ status }) => <UsedDeviceStatusBadge status={status} size="s" />,
      // Sorts by the place of the status in the shared code list, not by its translated label, so
      // the order is the same in each language.
      sort: ({ status }) => usedDeviceStatuses.all.indexOf(status),
      width: 120,
    },
    {
      key: 'purchased_at',
      title: boughtOn,
      value: ({ purchasedAt }) => <Formatted as="date" value={purchasedAt} />,
      sort: ({ purchasedAt }) => purchasedAt,
      width: 104,
    },
    sees.sellers && {
      key: 'seller',
      title: seller,
      value: (device) => <SellerOf device={device} />,
      share: 2,
      minWidth: 190,
      desktopOnly: true,
    },
  ];
  // Without this step a hidden column would reach the table as `false`.
  return columns.filter((column) => column !== false);
}

function Reference({ device }: { device: UsedDevice }) {
  const mark = syncIcon(device);
  return (
    <Row gap={1} testId={`used-device-${device.id}`}>
      {mark && <Icon path={mark} size={16} />}
      <bdi dir="ltr">{device.reference}</bdi>
    </Row>
  );
}

function DeviceAndCondition({ device }: { device: UsedDevice }) {
  const condition = listed(conditionWords(useText(), device.condition));
  // Empty parts are dropped before joining, so a device with a label but no condition shows just
  // the label, with no dot left hanging.
  return <UserText lines={2}>{[usedDeviceLabel(device), condition].filter(Boolean).join(' · ')}</UserText>;
}

function SellerOf({ device }: { device: UsedDevice }) {
  const t = useText();
  const { seller, sellerDataPurgedAt } = device;
  // With no seller, or once the seller's data was purged, the cell falls back to the same summary
  // that the card uses. Below this line a seller exists, though the name and the end of the ID
  // number may each still be missing.
  if (!seller || sellerDataPurgedAt !== null) return sellerSummary(t, device);
  return (
    <div className={styles.seller}>
      <UserText>{seller.sellerName ?? ''}</UserText>
      {seller.idNumberEnd && <bdi>{maskedIdNumber(seller.idNumberEnd)}</bdi>}
    </div>
  );
}
