import { fileIn, isFile } from '#core/api/answer-file.ts';
import { apiBaseUrlProvider, apiClientProvider } from '#core/api/api-client-provider.ts';
import { addressOpener } from '#core/api/open-address.ts';
import { isJsonObject, type JsonObject, readJson } from '#core/data/json.ts';
import { asObject } from '#core/data/json-fields.ts';
import { objectOf, objectsOf, textOf } from '#core/data/json-values.ts';
import { fileStoreProvider } from '#core/device/capabilities.ts';
import { family, type Live, type LiveProvider, live, type Ref, service } from '#core/providers/index.ts';
import { shopIdProvider } from '#core/shop/shop-query.ts';
import { tenantSettingsProvider } from '#core/shop/tenant-settings.ts';
import { isOnlineProvider } from '#core/sync/sync-status.ts';
import type { FileStore } from '#platform/file-store.ts';

/** What the shop's documents show besides its name and numbers. It comes from the server, and this device keeps a copy. */
export interface ShopIdentity {
  readonly address: string | undefined;
  /** The shop's registration numbers, in its own order. */
  readonly legal: readonly { readonly label: string; readonly value: string }[];
  /** A PNG or JPEG file. */
  readonly logo: Uint8Array<ArrayBuffer> | undefined;
}

const unknown: ShopIdentity = { address: undefined, legal: [], logo: undefined };

/** How long printing waits for the server while this device has no copy yet. */
const PATIENCE = 5000;

/** For the signed-in shop: first the copy, then the server's answer. */
export const shopIdentityProvider: LiveProvider<ShopIdentity> = service(
  'shopIdentity',
  (ref): Live<ShopIdentity> => {
    const shop = ref.watch(shopIdProvider);
    return shop ? ref.watch(identityOfShop(shop)) : { status: 'data', data: unknown };
  },
);

const identityOfShop = family((tenantId: string) =>
  live<ShopIdentity>(
    'identityOfShop',
    (ref) => (emit) => {
      // A new address comes with new settings: the server is asked again when those arrive.
      ref.watch(tenantSettingsProvider);
      const copy = copyOf(ref.read(fileStoreProvider), tenantId);
      let isAsking = false;
      let isCurrent = false;
      async function ask(): Promise<void> {
        if (isAsking || isCurrent) return;
        isAsking = true;
        const kept = await copy.read().catch(() => undefined);
        if (kept) emit(identityIn(kept));
        // Without the server, documents are printed from the copy.
        const fresh = await fetchIdentity(ref, tenantId, kept).catch(() => undefined);
        isAsking = false;
        isCurrent = fresh !== undefined;
        if (fresh) await copy.write(fresh).catch(() => {});
        if (fresh || !kept) emit(fresh ? identityIn(fresh) : unknown);
      }
      void ask();
      ref.listen(isOnlineProvider, (isOnline) => isOnline && void ask());
      return () => {};
    },
    { whileWatched: false },
  ),
);

/** The shop as the server describes it, with the file of its logo. */
interface Description {
  readonly tenant: JsonObject;
  readonly logo: Uint8Array<ArrayBuffer> | undefined;
}

function identityIn({ tenant: { address, legal }, logo }: Description): ShopIdentity {
  return {
    address: textOf(address)?.trim() || undefined,
    legal: objectsOf(legal).flatMap(({ label, value }) => {
      const words = String(value ?? '').trim();
      return typeof label === 'string' && words ? [{ label, value: words }] : [];
    }),
    logo,
  };
}

/** Undefined when the server describes another shop, or none. */
async function fetchIdentity(
  ref: Ref,
  tenantId: string,
  kept: Description | undefined,
): Promise<Description | undefined> {
  const client = ref.read(apiClientProvider);
  const answer = await client.call({ path: '/api/v1/me', once: true, timeout: PATIENCE, read: asObject });
  const tenant = objectOf(answer.tenant);
  if (tenant.id !== tenantId || !('legal' in tenant)) return undefined;
  const logoId = textOf(tenant.logo_id);
  const address = textOf(tenant.logo_url);
  if (logoId && kept?.logo && isFile(kept.logo) && kept.tenant.logo_id === logoId)
    return { tenant, logo: kept.logo };
  if (!logoId || !address) return { tenant, logo: undefined };
  const open = addressOpener(client, ref.read(apiBaseUrlProvider));
  return { tenant, logo: await fileIn(await open(address)) };
}

/** The copy on this device. */
function copyOf(files: FileStore, tenantId: string) {
  const description = `shop_identity/${tenantId}.json`;
  const logo = `shop_identity/${tenantId}.logo`;
  return {
    async read(): Promise<Description | undefined> {
      const tenant = readJson(new TextDecoder().decode(await files.read(description)));
      return isJsonObject(tenant) ? { tenant, logo: (await files.read(logo))?.slice() } : undefined;
    },
    async write({ tenant: { address, legal, logo_id }, logo: image }: Description): Promise<void> {
      await (image ? files.write(logo, image) : files.delete(logo));
      await files.write(description, new TextEncoder().encode(JSON.stringify({ address, legal, logo_id })));
    },
  };
}
