import { preferencesStoreProvider } from '#core/device/capabilities.ts';
import { type Container, state } from '#core/providers/index.ts';

export type GalleryView = 'grid' | 'list';

const preference = 'pos.gallery_view';

/** Whether the gallery shows a grid or a list. Each device remembers its own choice. */
export const galleryViewProvider = state(
  'galleryView',
  (ref): GalleryView => (ref.read(preferencesStoreProvider).read(preference) === 'list' ? 'list' : 'grid'),
);

export async function setGalleryView(container: Container, view: GalleryView): Promise<void> {
  container.set(galleryViewProvider, view);
  await container.read(preferencesStoreProvider).write(preference, view);
}
