/*
 * Turns the typed form into a stored purchase. The photo of the document and the signature are
 * prepared and sealed first, and then one transaction runs `buyDevice` with the papers and the
 * amounts as numbers. An error while preparing the papers is thrown before the transaction starts.
 */
import { prepareImage } from '#core/files/images/prepare-image.ts';
import { renderImageProvider } from '#core/files/images/render-image.ts';
import {
  type SealedSellerDocument,
  sellerDocumentStoreProvider,
} from '#core/files/records/seller-documents.ts';
import { ExplainedError } from '#core/l10n/explained-error.ts';
import { shopCurrencyProvider } from '#core/money/currency.ts';
import { numberIn } from '#core/money/typed-number.ts';
import type { Container } from '#core/providers/index.ts';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { signaturePng } from '#core/ui/signature/signature.ts';
import { buyDevice } from '../../data/buying/buy-device.ts';
import { idPhotoUnreadable } from './texts.ts';
import type { TypedPurchase } from './typed-purchase.ts';

/** The photo of the document cannot be read, so it would prove nothing. */
export class UnreadablePhoto extends ExplainedError {
  override name = 'UnreadablePhoto';

  constructor() {
    super('UnreadablePhoto', idPhotoUnreadable);
  }
}

/**
 * Saves the form as a purchase with its papers. If one of them cannot be stored, nothing is bought. Returns the
 * device's id.
 */
export async function savePurchase(
  container: Container,
  { idPhotos, signature, signatureId, ...purchase }: TypedPurchase,
): Promise<string> {
  const store = container.read(sellerDocumentStoreProvider);
  const papers: SealedSellerDocument[] = [];
  // The id is split off because `seal` takes it separately from the picture.
  for (const { id, ...taken } of idPhotos) {
    const render = container.read(renderImageProvider);
    // A photo that already has a thumbnail is used as it is. Otherwise it is converted to JPEG,
    // and a missing thumbnail after that means the picture could not be read.
    const photo = taken.thumb ? taken : await prepareImage(render, taken, 'jpeg');
    if (!photo.thumb) throw new UnreadablePhoto();
    papers.push(await store.seal(id, 'id_document', photo));
  }
  const png = { bytes: await signaturePng(signature), mime: 'image/png' };
  papers.push(await store.seal(signatureId, 'signature_intake', png));
  // The typed purchase is spread first, so that the numbers below replace the texts of the same
  // name. A missing asking price becomes null, not 0.
  return container.read(syncWriterProvider).transaction(buyDevice, {
    ...purchase,
    papers,
    currency: container.read(shopCurrencyProvider),
    purchasePrice: numberIn(purchase.purchasePrice) ?? 0,
    askingPrice: numberIn(purchase.askingPrice) ?? null,
  });
}
