import { url } from '#core/api/url.ts';
import { attachments } from '#core/db/tables/attachments.ts';
import { insert } from '#core/db/write.ts';
import { service } from '#core/providers/index.ts';
import type { Bytes } from '../attachment-vault.ts';
import { type FilesContext, filesContextProvider } from '../files-context.ts';
import type { PickedFile } from '../images/prepare-image.ts';
import { keepFile } from '../keep-file.ts';
import { sendWaitingFiles } from '../uploads/send-waiting-files.ts';
import { keptThumbnail } from './kept-thumbnail.ts';

/** The photos of what the shop paid. */
export interface ExpenseReceiptStore {
  /** Under the id that the expense carries as its receipt's. */
  save(id: string, expenseId: string, photo: PickedFile): Promise<void>;
  thumbnail(expenseId: string): Promise<Bytes | undefined>;
  sendWaiting(tenantId: string): Promise<void>;
}

export const expenseReceiptStoreProvider = service('expenseReceiptStore', (ref) =>
  createExpenseReceiptStore(ref.watch(filesContextProvider)),
);

function createExpenseReceiptStore(context: FilesContext): ExpenseReceiptStore {
  const purposeFor = (attachableId: string) =>
    ({ attachableType: 'expense', attachableId, kind: 'expense_receipt' }) as const;
  return {
    async save(id, expenseId, photo) {
      const { row } = await keepFile(context, id, photo, 'jpeg');
      await context.database.run(insert(attachments, { ...purposeFor(expenseId), ...row }));
    },
    thumbnail: (expenseId) => keptThumbnail(context, purposeFor(expenseId)),
    sendWaiting: (tenantId) =>
      sendWaitingFiles(context, tenantId, {
        attachableType: 'expense',
        uploadOf: (id, expenseId, kind) =>
          kind === 'expense_receipt'
            ? { id, path: url`/api/v1/expenses/${expenseId}/receipt`, fields: {} }
            : undefined,
        finalStatuses: [409, 413, 415, 422],
      }),
  };
}
