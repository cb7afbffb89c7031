/*
 * Builds the paths of the used-device screens, with the id filled in by `url`.
 */
import { url } from '#core/api/url.ts';

export const usedDevicesPath = '/used-devices';
export const buyDevicePath = '/used-devices/buy';
export const usedDevicePath = (id: string) => url`/used-devices/${id}`;
