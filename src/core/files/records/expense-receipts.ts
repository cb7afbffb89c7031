import { url } from '#core/api/url.ts';
import { newId } from '#core/data/new-id.ts';
import type { Transaction } from '#core/db/database.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { insert } from '#core/db/write.ts';
import { service } from '#core/providers/index.ts';
import { type FilesContext, filesContextProvider } from '../files-context.ts';
import type { PickedFile } from '../images/prepare-image.ts';
import { keepFile } from '../keep-file.ts';
import { sendWaitingFiles } from '../uploads/send-waiting-files.ts';

/** The photo of a receipt, stored on this device. */
export interface SealedReceipt {
  readonly id: string;
  attach(tx: Transaction, expenseId: string): Promise<void>;
}

/** The receipts of the shop's expenses. */
export interface ExpenseReceiptStore {
  /**
   * Stores the photo of an expense that is about to be written, so that the expense never names a missing photo.
   *
   *     const receipt = await store.seal(photo);
   *     await writer.transaction((tx) => recordExpense(tx, { ...expense, receipt }));
   */
  seal(photo: PickedFile): Promise<SealedReceipt>;
  sendWaiting(tenantId: string): Promise<void>;
}

export const expenseReceiptStoreProvider = service('expenseReceiptStore', (ref) =>
  createExpenseReceiptStore(ref.watch(filesContextProvider)),
);

function createExpenseReceiptStore(context: FilesContext): ExpenseReceiptStore {
  const refused = new Set<string>();
  return {
    async seal(photo) {
      const id = newId(context.now());
      const { row } = await keepFile(context, id, photo, 'jpeg');
      return {
        id,
        async attach(tx, attachableId) {
          const purpose = { attachableType: 'expense', attachableId, kind: 'expense_receipt' } as const;
          await tx.run(insert(attachments, { ...purpose, ...row }));
        },
      };
    },
    sendWaiting: (tenantId) =>
      sendWaitingFiles(context, tenantId, {
        attachableType: 'expense',
        uploadOf: (id, expenseId, kind) =>
          kind === 'expense_receipt'
            ? { id, path: url`/api/v1/expenses/${expenseId}/receipt`, fields: {} }
            : undefined,
        refused,
        finalStatuses: [409, 413, 415, 422],
      }),
  };
}
