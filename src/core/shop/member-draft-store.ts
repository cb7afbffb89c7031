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

/** The forms that have a draft. All drafts go when the shop is erased from the device. */
export const draftNames = [
  'cases.intake_draft',
  'forms.left',
  'imports.choices',
  'parts.delivery_draft',
  'quotes.draft',
  'quotes.correction',
  'used_devices.purchase_draft',
] as const;
type DraftName = (typeof draftNames)[number];

/**
 * The draft of whoever is signed in; each member has one in each branch. `useKeptDraft` writes it while somebody types.
 *
 *     export const intakeDraftStoreProvider = memberDraftStore('cases.intake_draft', { encode, decode });
 *
 * Where it is about something stored, each of these records has one: `of` is its id.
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
 * What a member has begun in a branch is for that branch: it waits there while they work in another one. `name` begins the
 * keys of all their drafts of this form.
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
      // Before the branches have arrived, nobody knows that one is closed.
      closed: open.length > 0 ? others.filter((key) => !open.includes(key)) : [],
    };
  }

  /** What was begun in a branch that has closed since goes on here. */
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
