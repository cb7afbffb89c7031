/*
 * Turns a scanned or typed code into a cart line. It waits until no dialog is open, takes a turn
 * in the counter's queue, then looks for a part and after that for a used device. Whatever is
 * thrown during that turn ends in the failure message at the bottom, so callers get no rejection
 * from it.
 */
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { isolate } from '#core/l10n/isolate.ts';
import { screenTextProvider } from '#core/l10n/screen-language.ts';
import type { Container } from '#core/providers/index.ts';
import { memberState } from '#core/shop/member-state.ts';
import { viewerProvider } from '#core/shop/viewer.ts';
import { showFailure } from '#core/ui/feedback/show-failure.ts';
import { showSnack } from '#core/ui/feedback/snack.ts';
import { allModalsClosed } from '#core/ui/modal/open-modals.ts';
import { findPartByCode } from '#features/parts/data/index.ts';
import { findDeviceByCode, isForSale } from '#features/used-devices/data/index.ts';
import { nameOfDevice } from '../../../data/cart/cart.ts';
import { DeviceNotForSale } from '../../../data/sold-devices.ts';
import { inTurn } from '../in-turn.ts';
import { addDeviceToCart } from './sell-device.ts';
import { addToCart } from './sell-part.ts';
import { notLoaded, unknownCode } from './texts.ts';

export const searchTextProvider = memberState('counterSearch', () => '');

/**
 * Adds the part or used device with this code to the cart, once nothing is asked any more: the answer concerns the cart as it
 * was. An unknown code goes into the search field, as the gallery may find something similar.
 */
export async function takeCode(container: Container, code: string): Promise<void> {
  // Without a viewer there is nobody to search for, and the code is dropped silently.
  const viewer = container.read(viewerProvider);
  if (!viewer) return;
  await allModalsClosed(container);
  await inTurn(async () => {
    const database = container.read(appDatabaseProvider);
    const part = await findPartByCode(database, viewer, code);
    // An active part wins over a device with the same code. An inactive part counts as not found,
    // so the search goes on to the devices.
    if (part?.isActive) {
      container.set(searchTextProvider, '');
      // `addToCart` is used instead of `sellPart` because this already runs within `inTurn`.
      return addToCart(container, part);
    }
    const device = await findDeviceByCode(database, viewer, code);
    if (device) {
      container.set(searchTextProvider, '');
      // The error carries the device's name to `showFailure`. The search field has been emptied by
      // then, as the code itself was known.
      if (!isForSale(device)) throw new DeviceNotForSale(nameOfDevice(device));
      return addDeviceToCart(container, device);
    }
    container.set(searchTextProvider, code);
    const t = container.read(screenTextProvider);
    showSnack(container, t(unknownCode, { code: isolate(code) }), { testId: 'pos-unknown-code' });
  }).catch((error) => showFailure(container, error, notLoaded));
}
