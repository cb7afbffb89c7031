/*
 * Checks that a purchase fails with `UnreadablePhoto` when its ID photo has no thumbnail and holds
 * a single byte that cannot be rendered.
 */
import { expect, it } from 'vitest';
import { deviceToLose } from '#core/files/device-to-lose.ts';
import { savePurchase, UnreadablePhoto } from './save-purchase.ts';
import { emptyPurchase } from './typed-purchase.ts';

it('buys nothing while nobody could read the document of the seller', async () => {
  const start = deviceToLose();
  const idPhotos = [{ id: 'photo', bytes: new Uint8Array([1]), mime: 'image/heic' }];
  await expect(savePurchase(start(), { ...emptyPurchase(), idPhotos })).rejects.toThrow(UnreadablePhoto);
});
