import { type AttachmentStore, attachmentStoreProvider } from '#core/files/attachment-store.ts';
import type { PickedFile } from '#core/files/images/prepare-image.ts';
import { shopCurrencyProvider } from '#core/money/currency.ts';
import type { Container } from '#core/providers/index.ts';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { syncEngineStatusProvider } from '#core/sync/sync-status.ts';
import { clockProvider } from '#core/time/clock.ts';
import type { IntakeFormState } from '../../data/intake/intake-form-state.ts';
import { intakeSubmission } from '../../data/intake/intake-submission.ts';
import { type SavedIntake, saveIntake } from '../../data/intake/save-intake.ts';

/** The photos of each device, by its key. */
export type IntakePhotos = Readonly<Record<string, readonly PickedFile[]>>;

interface SavedRepair {
  readonly caseId: string;
  /** Some of the photos could not be kept. */
  readonly lostPhotos: boolean;
}

/** Saves a repair with its photos. Throws as `saveIntake` does; nothing was written then. */
export async function saveRepair(
  container: Container,
  form: IntakeFormState,
  photos: IntakePhotos,
): Promise<SavedRepair> {
  const saved = await saveIntake(container.read(syncWriterProvider), intakeSubmission(form), {
    now: container.read(clockProvider)(),
    currency: container.read(shopCurrencyProvider),
    isOffline: container.read(syncEngineStatusProvider).phase === 'offline',
  });
  const taken = form.devices.map(({ key }) => photos[key] ?? []);
  const lostPhotos = await keepPhotos(container.read(attachmentStoreProvider), saved, taken);
  return { caseId: saved.caseId, lostPhotos };
}

/** Keeps as many as it can, one after another: a phone has little memory. Tells whether one was lost. */
async function keepPhotos(
  store: AttachmentStore,
  { caseId, itemIds }: SavedIntake,
  photos: readonly (readonly PickedFile[])[],
): Promise<boolean> {
  let isOneLost = false;
  for (const [index, attachableId] of itemIds.entries()) {
    for (const photo of photos[index] ?? []) {
      const purpose = { attachableType: 'case_item', attachableId, kind: 'photo_intake', caseId } as const;
      await store.saveImage(purpose, photo).catch(() => {
        isOneLost = true;
      });
    }
  }
  return isOneLost;
}
