import { family, live } from '#core/providers/index.ts';
import { customerOnlineApiProvider } from '../../data/customer-online-api.ts';

/** Asked anew for each pair: what would become of them. */
export const mergePreviewProvider = family(({ targetId, sourceId }: { targetId: string; sourceId: string }) =>
  live('mergePreview', (ref) => ref.read(customerOnlineApiProvider).previewMerge(targetId, sourceId)),
);
