import { currentPermissionsProvider } from '#core/auth/session.ts';
import { service } from '#core/providers/index.ts';
import { shopIdProvider } from '#core/shop/shop-query.ts';

/** Who looks at the shop's parts. Not everybody may see what they cost. */
export interface PartViewer {
  readonly tenantId: string;
  readonly seesCosts: boolean;
}

/** The signed-in member. */
export const partViewerProvider = service('partViewer', (ref): PartViewer | undefined => {
  const tenantId = ref.watch(shopIdProvider);
  return tenantId === undefined ? undefined : { tenantId, seesCosts: ref.watch(seesCostsProvider) };
});

export const seesCostsProvider = service('seesCosts', (ref) =>
  ref.watch(currentPermissionsProvider).has('parts.view_buy_price'),
);
