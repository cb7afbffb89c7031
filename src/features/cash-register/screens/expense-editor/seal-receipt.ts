import type { PickedFile } from '#core/files/images/prepare-image.ts';
import { expenseReceiptStoreProvider, type SealedReceipt } from '#core/files/records/expense-receipts.ts';
import type { Container } from '#core/providers/index.ts';
import { showFailure } from '#core/ui/feedback/show-failure.ts';
import { savedWithoutPhoto } from './texts.ts';

/** Stores the photo of a receipt. Undefined if that fails: the expense is saved all the same. */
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
