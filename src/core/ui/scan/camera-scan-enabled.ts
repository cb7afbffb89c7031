import { service } from '#core/providers/index.ts';
import { isTouchDevice } from '../fields/touch-device.ts';

/**
 * Whether pages that read one code after another keep the camera open: on what is held in one's hands. At a desk a
 * barcode scanner types, and nobody wants to be filmed for a search.
 */
export const cameraScanEnabledProvider = service('cameraScanEnabled', () => isTouchDevice());
