import { navigatorProvider } from '#core/navigation/navigator.ts';
import type { Container } from '#core/providers/index.ts';
import type { UsedDevice } from '#features/used-devices/data/index.ts';
import {
  addUsedDevice,
  isOpenPrice,
  lineOf,
  nameOfDevice,
  setPrice,
  usedDeviceKey,
} from '../../../data/cart/cart.ts';
import { cartProvider, cartRulesProvider } from '../../../data/cart/cart-provider.ts';
import { counterPath } from '../../../paths.ts';
import { editLine } from '../dialogs/edit-line.tsx';
import { inTurn } from '../in-turn.ts';
import { changeCart } from '../use-cart.ts';
import { tellAdded } from './sell-part.ts';

/** Adds a used device to the cart. If it has no asking price yet, a price is typed first. */
export function sellDevice(container: Container, device: UsedDevice): Promise<void> {
  return inTurn(() => addDeviceToCart(container, device));
}

/** Adds a used device after asking for its price, if this member may change it. */
export function sellDeviceAs(container: Container, device: UsedDevice): Promise<void> {
  return inTurn(() => addAs(container, device));
}

/** Opens the counter with a used device in the cart. */
export async function sellAtCounter(container: Container, device: UsedDevice): Promise<void> {
  await sellDevice(container, device);
  const isInCart = lineOf(container.read(cartProvider), usedDeviceKey(device));
  if (isInCart) void container.read(navigatorProvider).push(counterPath);
}

/** Like `sellDevice`, for callers that already run `inTurn`. */
export async function addDeviceToCart(container: Container, device: UsedDevice): Promise<void> {
  if (isOpenPrice({ usedDevice: device })) await addAs(container, device);
  else add(container, device);
}

async function addAs(container: Container, usedDevice: UsedDevice): Promise<void> {
  const hasOpenPrice = isOpenPrice({ usedDevice });
  const { mayApplyDiscounts } = container.read(cartRulesProvider);
  if (!hasOpenPrice && !mayApplyDiscounts) return add(container, usedDevice);
  const key = usedDeviceKey(usedDevice);
  const edited = await editLine(container, {
    key,
    name: nameOfDevice(usedDevice),
    qty: 1,
    isSingle: true,
    unitPrice: usedDevice.askingPrice ?? 0,
    ownPrice: lineOf(container.read(cartProvider), key)?.ownPrice,
    isOpenPrice: hasOpenPrice,
    mayChangePrice: mayApplyDiscounts,
  });
  if (!edited) return;
  add(container, usedDevice);
  changeCart(container, setPrice, key, edited.price);
}

function add(container: Container, device: UsedDevice): void {
  changeCart(container, addUsedDevice, device);
  tellAdded(container, nameOfDevice(device));
}
