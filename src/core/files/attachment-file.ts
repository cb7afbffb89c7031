import { family, live } from '#core/providers/index.ts';
import { syncEngineStatusProvider } from '#core/sync/sync-status.ts';
import { attachmentStoreProvider } from './attachment-store.ts';
import type { AttachmentVariant } from './attachment-vault.ts';
import type { Bytes } from './seal.ts';

interface Wanted {
  readonly id: string;
  readonly variant: AttachmentVariant;
}

/**
 * A file of the shop, for a screen: from this device, or else from the server. If it could not be fetched, it is requested
 * again once the server answers.
 *
 *     const photo = useWatch(attachmentFileProvider({ id, variant: 'thumb' }));
 */
export const attachmentFileProvider = family(({ id, variant }: Wanted) =>
  live<Bytes | undefined>('attachmentFile', (ref) => {
    const store = ref.watch(attachmentStoreProvider);
    return (emit, fail) => {
      let isMissing = false;
      const load = async () => {
        isMissing = false;
        try {
          const bytes = await store.bytesFor(id, variant);
          isMissing = !bytes;
          emit(bytes);
        } catch (error) {
          isMissing = true;
          fail(error);
        }
      };
      void load();
      ref.listen(syncEngineStatusProvider, ({ phase }) => {
        if (phase === 'idle' && isMissing) void load();
      });
      return () => {};
    };
  }),
);
