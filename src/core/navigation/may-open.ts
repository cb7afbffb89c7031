import { service } from '#core/providers/index.ts';

/**
 * Whether the signed-in member may open the page at an address. What leads to a page is only offered to those, as others would
 * end up on the dashboard. The app overrides it with its own rules. Without that, as in the gallery, every page may be opened.
 *
 *     const mayOpen = useWatch(mayOpenProvider);
 *     <SectionRow label={number} onPress={mayOpen(salePath(id)) ? open : undefined} />
 */
export const mayOpenProvider = service('mayOpen', (): ((url: string) => boolean) => () => true);
