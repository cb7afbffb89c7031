/*
 * Starts the upload of a whole shop and keeps its course in one shared state, which goes from idle
 * through running to done or failed. Each progress report from uploadShop replaces that state, and
 * uploadFamilyLabel turns the table named in it into words.
 */
import { apiClientProvider } from '#core/api/api-client-provider.ts';
import { appDatabaseProvider } from '#core/db/app-database.ts';
import type { Text } from '#core/l10n/text.ts';
import { text } from '#core/l10n/text.ts';
import { type Ref, state } from '#core/providers/index.ts';
import { writeState } from '../sync-state.ts';
import { type FirstUploadProgress, type FirstUploadResult, uploadShop } from './first-upload.ts';

type FirstUploadState =
  | { readonly status: 'idle' }
  | { readonly status: 'running'; readonly progress: FirstUploadProgress }
  | { readonly status: 'done'; readonly result: FirstUploadResult }
  | { readonly status: 'failed'; readonly error: unknown };

export const firstUploadProvider = state('firstUpload', (): FirstUploadState => ({ status: 'idle' }));

/** Uploads a shop that has existed on this device alone to its account. The next sync then copies everything back. */
export async function startFirstUpload(ref: Pick<Ref, 'read' | 'set'>): Promise<void> {
  // Nothing is awaited between this check and the first `show`, so a second call finds the upload
  // running and returns. After a failure a new call may start over.
  if (ref.read(firstUploadProvider).status === 'running') return;
  const show = (progress: FirstUploadProgress) =>
    ref.set(firstUploadProvider, { status: 'running', progress });
  show({ done: 0, total: 0, table: undefined });
  try {
    const database = ref.read(appDatabaseProvider);
    const result = await uploadShop({ database, api: ref.read(apiClientProvider), show });
    // Forgetting the cursor makes the next sync start from the beginning. It comes before `done`,
    // so whoever sees that state can count on it.
    await writeState(database, 'pull_cursor', undefined);
    ref.set(firstUploadProvider, { status: 'done', result });
  } catch (error) {
    // The error ends up in the state and is not thrown: a caller that awaits this learns of a
    // failure only there.
    ref.set(firstUploadProvider, { status: 'failed', error });
  }
}

/**
 * The first pattern that matches wins. `case_notes` counts as a repair by its beginning, while
 * `attachments` has to match whole.
 */
const families: readonly (readonly [RegExp, Text])[] = [
  [/^customer/, text('Clients', 'Customers', 'الزبائن')],
  [/^(case|attachments$)/, text('Réparations', 'Repairs', 'الإصلاحات')],
  [/^(part|stock|supplier)/, text('Pièces', 'Parts', 'القطع')],
  [/^(payment|cash|expense)/, text('Paiements', 'Payments', 'المدفوعات')],
];
const others = text('Paramètres et autres', 'Settings and other', 'الإعدادات وغيرها');

/** What is being sent now, in words for the user. Undefined before the first table. */
export function uploadFamilyLabel(table: string | undefined): Text | undefined {
  return table === undefined ? undefined : (families.find(([names]) => names.test(table))?.[1] ?? others);
}
