import { type SyncSession, syncSessionProvider } from '#core/auth/session.ts';
import type { JsonObject } from '#core/data/json.ts';
import { asObject } from '#core/data/json-fields.ts';
import { preferencesStoreProvider } from '#core/device/capabilities.ts';
import { service } from '#core/providers/index.ts';
import type { PreferencesStore } from '#platform/preferences-store.ts';

/** Where a form that was not saved yet outlives the page. */
export interface DraftStore<T> {
  /** A damaged draft is thrown away. */
  load(): Promise<T | undefined>;
  save(form: T): Promise<void>;
  remove(): Promise<void>;
}

interface DraftFormat<T> {
  encode(form: T): object;
  decode(stored: JsonObject): T;
}

/** The forms that have a draft. All drafts go when the shop is erased from the device. */
export const draftNames = ['cases.intake_draft', 'parts.delivery_draft'] as const;
type DraftName = (typeof draftNames)[number];

/**
 * The draft of whoever is signed in; each member has one in each shop. `useKeptDraft` writes it while somebody types.
 *
 *     export const intakeDraftStoreProvider = memberDraftStore('cases.intake_draft', { encode, decode });
 */
export function memberDraftStore<T>(name: DraftName, format: DraftFormat<T>) {
  return service(name, (ref): DraftStore<T> | undefined => {
    const session = ref.watch(syncSessionProvider);
    return session && draftStore(ref.read(preferencesStoreProvider), draftKey(name, session), format);
  });
}

const draftKey = (name: DraftName, { tenantId, userId }: SyncSession) => `${name}.${tenantId}.${userId}`;

export function draftStore<T>(
  preferences: PreferencesStore,
  key: string,
  { encode, decode }: DraftFormat<T>,
): DraftStore<T> {
  return {
    async load() {
      const text = preferences.read(key);
      if (text === undefined) return undefined;
      try {
        return decode(asObject(JSON.parse(text)));
      } catch {
        await preferences.delete(key);
        return undefined;
      }
    },
    save: (form) => preferences.write(key, JSON.stringify(encode(form))),
    remove: () => preferences.delete(key),
  };
}
