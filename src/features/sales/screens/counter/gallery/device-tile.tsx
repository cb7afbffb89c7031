/*
 * Shows one used device as a gallery tile by turning its data into the texts that `GalleryTile`
 * expects. The tile handles the gestures, and the two callbacks pass the whole device on to be
 * sold.
 */
import { mdiCellphone } from '@mdi/js';
import { partPriceModes } from '#core/codes/parts.ts';
import { usedDeviceStatuses } from '#core/codes/used-devices.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { useText } from '#core/l10n/language.ts';
import { useFormats } from '#core/l10n/use-formats.ts';
import { useContainer } from '#core/providers/react.tsx';
import { Icon } from '#core/ui/icon.tsx';
import type { UsedDevice } from '#features/used-devices/data/index.ts';
import { nameOfDevice } from '../../../data/cart/cart.ts';
import type { GalleryView } from '../../../data/gallery/gallery-view.ts';
import { GalleryTile } from './gallery-tile.tsx';
import { sellDevice, sellDeviceAs } from './sell-device.ts';

export function DeviceTile({ device, view }: { device: UsedDevice; view: GalleryView }) {
  const t = useText();
  const format = useFormats();
  const container = useContainer();
  const { id, status, reference, askingPrice } = device;
  // Only a reserved device is marked as low, and any other status counts as ok. An asking price of
  // 0 is falsy like a missing one, so both show the label for an open price instead of an amount.
  return (
    <GalleryTile
      name={nameOfDevice(device)}
      picture={<Icon path={mdiCellphone} size={24} />}
      isPlain
      stock={t(usedDeviceStatuses.labels[status])}
      level={status === 'reserved' ? 'low' : 'ok'}
      details={isolate(reference)}
      price={askingPrice ? format.money(askingPrice) : t(partPriceModes.labels.open)}
      view={view}
      onSell={() => sellDevice(container, device)}
      onSellAs={() => sellDeviceAs(container, device)}
      testId={`pos-device-${id}`}
    />
  );
}
