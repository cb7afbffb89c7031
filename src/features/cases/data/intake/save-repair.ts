import { attachmentStoreProvider, type SealedFile } from '#core/files/attachment-store.ts';
import type { TakenPhoto } from '#core/files/images/taken-photo.ts';
import { noteFailure } from '#core/log/note-failure.ts';
import { shopCurrencyProvider } from '#core/money/currency.ts';
import type { Container } from '#core/providers/index.ts';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { syncStatusProvider } from '#core/sync/sync-status.ts';
import type { IntakeFormState } from './intake-form-state.ts';
import { intakeSubmission } from './intake-submission.ts';
import { type IntakeDevice, saveIntake } from './save-intake.ts';

interface SavedRepair {
  readonly caseId: string;
  /** Some photos could not be stored. The repair was saved without them. */
  readonly lostPhotos: boolean;
}

/** Saves the intake's form as a repair with its photos. It throws what `saveIntake` throws. */
export async function saveRepair(container: Container, form: IntakeFormState): Promise<SavedRepair> {
  const submission = intakeSubmission(form);
  const devices: IntakeDevice[] = [];
  let lostPhotos = false;
  for (const [index, device] of submission.devices.entries()) {
    const { photos } = form.devices[index]!;
    const sealed = await sealPhotos(container, photos);
    devices.push({ ...device, photos: sealed });
    lostPhotos ||= sealed.length < photos.length;
  }
  const circumstances = {
    currency: container.read(shopCurrencyProvider),
    isOffline: container.read(syncStatusProvider).state === 'offline',
  };
  await container.read(syncWriterProvider).transaction(saveIntake, { ...submission, devices }, circumstances);
  return { caseId: form.id, lostPhotos };
}

/** Stores one photo after another, as phones have little memory. Photos that fail are left out. */
async function sealPhotos(container: Container, photos: readonly TakenPhoto[]): Promise<SealedFile[]> {
  const store = container.read(attachmentStoreProvider);
  const sealed: SealedFile[] = [];
  for (const photo of photos) {
    await store.seal(photo.id, photo).then(
      (file) => sealed.push(file),
      (error) => noteFailure(container, error),
    );
  }
  return sealed;
}
