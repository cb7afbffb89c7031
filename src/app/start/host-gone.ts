import { state } from '#core/providers/index.ts';

/** Set while the host of this page does not answer. */
export const hostGoneProvider = state<HostGone | undefined>('hostGone', () => undefined);

export interface HostGone {
  readonly reconnect: () => Promise<void>;
}
