import type { PickedFile } from '#core/files/images/prepare-image.ts';
import { expenseReceiptStoreProvider, type SealedReceipt } from '#core/files/records/expense-receipts.ts';
import type { Container } from '#core/providers/index.ts';
import { showFailure } from '#core/ui/feedback/show-failure.ts';
import { savedWithoutPhoto } from './texts.ts';

/** Keeps the photo of a receipt before its expense is written. The money counts even when the photo cannot be kept. */
export async function sealReceipt(
  container: Container,
  photo: PickedFile,
): Promise<SealedReceipt | undefined> {
  try {
    return await container.read(expenseReceiptStoreProvider).seal(photo);
  } catch (error) {
    showFailure(container, error, savedWithoutPhoto);
    return undefined;
  }
}
