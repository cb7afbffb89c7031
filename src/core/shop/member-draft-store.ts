import {
  type AuthSession,
  currentSessionProvider,
  openBranchIds,
  syncSessionProvider,
} from '#core/auth/session.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import { fileStoreProvider, preferencesStoreProvider } from '#core/device/capabilities.ts';
import { sealProvider } from '#core/files/seal.ts';
import { service } from '#core/providers/index.ts';
import { type DraftDevice, type DraftFormat, type DraftStore, draftStore } from './draft-store.ts';
import { listBranches } from './workable-branches.ts';

/** All forms with drafts. Erasing the shop from the device deletes their drafts. */
export const draftNames = [
  'cases.intake_draft',
  'cases.note_draft',
  'forms.left',
  'imports.choices',
  'parts.delivery_draft',
  'quotes.draft',
  'quotes.correction',
  'sales.cart',
  'used_devices.purchase_draft',
] as const;
type DraftName = (typeof draftNames)[number];

/**
 * The signed-in member's draft of a form, one for each branch. `useKeptDraft` saves it while they type.
 *
 *     export const intakeDraftStoreProvider = memberDraftStore('cases.intake_draft', { encode, decode });
 *
 * A form that changes a stored record has a draft for each record instead: `of` is the record's id.
 */
export function memberDraftStore<T extends object>(name: DraftName, format: DraftFormat<T>, of?: string) {
  return service(name, (ref): DraftStore<T> | undefined => {
    const author = ref.watch(syncSessionProvider);
    const session = ref.read(currentSessionProvider);
    if (!author || !session) return undefined;
    const device = {
      read: ref.read(appDatabaseProvider),
      preferences: ref.read(preferencesStoreProvider),
      files: ref.read(fileStoreProvider),
      seal: ref.read(sealProvider),
    };
    const own = [name, author.tenantId, author.userId].join('.');
    if (of !== undefined) return draftStore(device, `${own}.${of}`, format);
    return branchDraftStore(device, own, { session, branchId: author.branchId }, format);
  });
}

interface Author {
  readonly session: AuthSession;
  /** Where they work now. */
  readonly branchId: string | undefined;
}

/**
 * A draft belongs to the branch in which it was begun, and waits there while its author works in another. `name` is the
 * beginning of all keys of this author's drafts.
 */
function branchDraftStore<T extends object>(
  device: DraftDevice,
  name: string,
  { session: { user, tenant }, branchId }: Author,
  format: DraftFormat<T>,
): DraftStore<T> {
  const keyOf = (branch: string | undefined) => (branch === undefined ? name : `${name}.${branch}`);
  const own = draftStore(device, keyOf(branchId), format);

  async function keysElsewhere() {
    const branches = await listBranches(device.read, { tenantId: tenant.id, branchIds: openBranchIds(user) });
    const open = branches.map(({ id }) => keyOf(id));
    const all = device.preferences.keys().filter((key) => key === name || key.startsWith(`${name}.`));
    const others = all.filter((key) => key !== keyOf(branchId));
    return {
      open: others.filter((key) => open.includes(key)),
      // Until the branches have arrived, none can be recognised as closed.
      closed: open.length > 0 ? others.filter((key) => !open.includes(key)) : [],
    };
  }

  /** Moves a draft from a branch that was closed to the present one. */
  async function takeOver(): Promise<T | undefined> {
    for (const key of (await keysElsewhere()).closed) {
      const former = draftStore(device, key, format);
      const left = await former.load();
      if (!left) continue;
      await own.save(left);
      await former.remove();
      return left;
    }
    return undefined;
  }

  return {
    ...own,
    load: async () => (await own.load()) ?? (await takeOver()),
    elsewhere: async () => (await keysElsewhere()).open[0]?.slice(name.length + 1),
  };
}
