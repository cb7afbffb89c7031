import { state } from '#core/providers/index.ts';
import type { DeviceLostError } from '#platform/host/device-lost.ts';

/** Set when this page has lost its connection to the device. */
export const deviceLossProvider = state<DeviceLoss | undefined>('deviceLoss', () => undefined);

export interface DeviceLoss {
  readonly error: DeviceLostError;
  readonly reconnect: () => Promise<void>;
}
