import { family, live } from '#core/providers/index.ts';
import { customerOnlineApiProvider } from '../../data/customer-online-api.ts';

/** Asks the server what the merge of two customers would do. */
export const mergePreviewProvider = family(({ targetId, sourceId }: { targetId: string; sourceId: string }) =>
  live('mergePreview', (ref) => ref.read(customerOnlineApiProvider).previewMerge(targetId, sourceId)),
);
