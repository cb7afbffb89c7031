import { isMistypedImei } from '#features/cases/data/index.ts';
import type { Random } from '../random.ts';
import { type CategoryKey, type DeviceModel, deviceModels } from './catalogue.ts';

/** A customer's device, which keeps its data when it comes back. */
export interface OwnedDevice {
  readonly model: DeviceModel;
  readonly color: string;
  readonly serialImei: string;
}

/** All devices that the customers own. */
export class OwnedDevices {
  readonly #random: Random;
  readonly #of = new Map<string, Map<OwnedDevice, number>>();

  constructor(random: Random) {
    this.#random = random;
  }

  /** The device that a customer brings: often one that was here before, but never one that is still in the shop. */
  bring(customerId: string, at: number): OwnedDevice {
    const own = this.#of.get(customerId) ?? new Map<OwnedDevice, number>();
    this.#of.set(customerId, own);
    const atHome = [...own].flatMap(([device, since]) => (since < at ? [device] : []));
    const isKnown = atHome.length > 0 && this.#random.chance(0.4);
    const device = isKnown ? this.#random.pick(atHome) : someDevice(this.#random);
    own.set(device, Number.POSITIVE_INFINITY);
    return device;
  }

  takeHome(customerId: string, device: OwnedDevice, at: number): void {
    this.#of.get(customerId)?.set(device, at);
  }
}

function someDevice(random: Random): OwnedDevice {
  const model = random.pickWeighted(deviceModels);
  return {
    model,
    color: random.pick(['Noir', 'Noir', 'Blanc', 'Bleu', 'Gris']),
    serialImei: serialNumber(random, model.category),
  };
}

/** A serial number, or an IMEI with a valid check digit for devices that can make calls. */
export function serialNumber(random: Random, category: CategoryKey): string {
  if (category === 'laptop' || category === 'console') {
    return `${random.pick(['5CG', 'PF', 'SN'])}${random.between(1_000_000, 9_999_999)}`;
  }
  const digits = `35${random.between(100_000_000_000, 999_999_999_999)}`;
  return [...'0123456789'].map((check) => digits + check).find((imei) => !isMistypedImei(imei))!;
}
