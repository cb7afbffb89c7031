import { attachmentStoreProvider, type SealedFile } from '#core/files/attachment-store.ts';
import type { PreparedFile } from '#core/files/images/prepare-image.ts';
import { noteFailure } from '#core/log/note-failure.ts';
import { shopCurrencyProvider } from '#core/money/currency.ts';
import type { Container } from '#core/providers/index.ts';
import { syncWriterProvider } from '#core/sync/sync-providers.ts';
import { syncStatusProvider } from '#core/sync/sync-status.ts';
import { clockProvider } from '#core/time/clock.ts';
import type { IntakeFormState } from '../../data/intake/intake-form-state.ts';
import { intakeSubmission } from '../../data/intake/intake-submission.ts';
import { type IntakeDevice, saveIntake } from '../../data/intake/save-intake.ts';

/** A photo with the id that it will have: saved twice, it is still one photo. */
export interface IntakePhoto extends PreparedFile {
  readonly id: string;
}

/** The photos of each device, by its key. */
export type IntakePhotos = Readonly<Record<string, readonly IntakePhoto[]>>;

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
  const submission = intakeSubmission(form);
  const devices: IntakeDevice[] = [];
  let lostPhotos = false;
  for (const [index, device] of submission.devices.entries()) {
    const taken = photos[form.devices[index]!.key] ?? [];
    const sealed = await sealPhotos(container, taken);
    devices.push({ ...device, photos: sealed });
    lostPhotos ||= sealed.length < taken.length;
  }
  const circumstances = {
    now: container.read(clockProvider)(),
    currency: container.read(shopCurrencyProvider),
    isOffline: container.read(syncStatusProvider).state === 'offline',
  };
  await saveIntake(container.read(syncWriterProvider), { ...submission, devices }, circumstances);
  return { caseId: form.id, lostPhotos };
}

/** As many as the device can keep, one after another: a phone has little memory. */
async function sealPhotos(container: Container, photos: readonly IntakePhoto[]): Promise<SealedFile[]> {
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
