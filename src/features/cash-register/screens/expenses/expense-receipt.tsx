import { mdiCloudUploadOutline, mdiReceiptTextOutline } from '@mdi/js';
import { Photo } from '#core/files/pictures/photo.tsx';
import { Thumbnail } from '#core/files/pictures/thumbnail.tsx';
import { useText } from '#core/l10n/language.ts';
import type { Expense } from '../../data/expenses/list-expenses.ts';
import { receipt } from '../../texts.ts';

/** A small picture of the receipt. If it was taken on another device, it is loaded from the server. */
export function ExpenseReceipt({ expense }: { expense: Expense }) {
  const t = useText();
  const { id, receiptAttachmentId, localDirty } = expense;
  return (
    <Thumbnail
      size={40}
      icon={localDirty ? mdiCloudUploadOutline : mdiReceiptTextOutline}
      testId={`expense-receipt-${id}`}
    >
      {receiptAttachmentId && <Photo id={receiptAttachmentId} variant="thumb" label={t(receipt)} />}
    </Thumbnail>
  );
}
