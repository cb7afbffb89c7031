import {
  type SealedSellerDocument,
  sellerDocumentStoreProvider,
} from '#core/files/records/seller-documents.ts';
import { shopCurrencyProvider } from '#core/money/currency.ts';
import { numberIn } from '#core/money/typed-number.ts';
import type { Container } from '#core/providers/index.ts';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { signaturePng } from '#core/ui/signature/signature.ts';
import { buyDevice } from '../../data/buying/buy-device.ts';
import type { TypedPurchase } from './typed-purchase.ts';

/** Buys what was filled in, with both papers: where one cannot be kept, nothing is bought. Gives the device's id. */
export async function savePurchase(
  container: Container,
  { idPhotos, signature, signatureId, ...purchase }: TypedPurchase,
): Promise<string> {
  const store = container.read(sellerDocumentStoreProvider);
  const png = { bytes: await signaturePng(signature), mime: 'image/png' };
  const papers: SealedSellerDocument[] = [await store.seal(signatureId, 'signature_intake', png)];
  for (const { id, ...photo } of idPhotos) papers.push(await store.seal(id, 'id_document', photo));
  return container.read(syncWriterProvider).transaction(buyDevice, {
    ...purchase,
    papers,
    currency: container.read(shopCurrencyProvider),
    purchasePrice: numberIn(purchase.purchasePrice) ?? 0,
    askingPrice: numberIn(purchase.askingPrice) ?? null,
  });
}
