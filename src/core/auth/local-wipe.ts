import { state } from '#core/providers/index.ts';

export type LocalWipeReason = 'device_revoked' | 'other_shop';

/** Why this device's data are about to be erased, while that waits for the user's word. */
export const localWipeProvider = state<{ readonly reason?: LocalWipeReason }>('localWipe', () => ({}));
