import { service } from '#core/providers/index.ts';
import { isTouchDevice } from '../fields/touch-device.ts';

/**
 * Whether pages that read several codes keep the camera open: only on devices that are held in the hand. At a desk, people use
 * a barcode scanner and do not want to be filmed.
 */
export const cameraScanEnabledProvider = service('cameraScanEnabled', () => isTouchDevice());
