import type { Dispatch, SetStateAction } from 'react';
import { newId } from '#core/data/new-id.ts';
import { type PickedFile, prepareImage } from '#core/files/images/prepare-image.ts';
import { renderImageProvider } from '#core/files/images/render-image.ts';
import { takePhoto } from '#core/files/pictures/take-photo.tsx';
import type { Container } from '#core/providers/index.ts';
import { deviceCategoriesProvider } from '#core/shop/device-categories.ts';
import { setting } from '#core/shop/tenant-settings.ts';
import { clockProvider } from '#core/time/clock.ts';
import type { PhoneAlreadyUsed } from '#features/customers/index.ts';
import { withDefaultCategory } from '../../data/intake/device-families.ts';
import {
  emptyDevice,
  emptyIntake,
  type IntakeDeviceDraft,
  type IntakeFormState,
} from '../../data/intake/intake-form-state.ts';
import { type IntakeError, stepOfError, validateIntake } from '../../data/intake/validate-intake.ts';
import type { IntakePhoto, IntakePhotos } from './save-repair.ts';

export type IntakeStep = 0 | 1 | 2;

/** All that the form for a new repair holds. */
export interface IntakeState {
  readonly form: IntakeFormState;
  /** The form as it was opened; nothing until then. While it is the same, nobody has changed anything. */
  readonly opened: IntakeFormState | undefined;
  readonly photos: IntakePhotos;
  /** What a save was refused for. They go as the fields are corrected. */
  readonly errors: ReadonlySet<IntakeError>;
  /** Tells who has the phone number of the new customer already. */
  readonly phoneTaken: PhoneAlreadyUsed | undefined;
  /** How often a save was refused. */
  readonly refusals: number;
  /** What a phone shows of the form. */
  readonly step: IntakeStep;
}

const noErrors: ReadonlySet<IntakeError> = new Set();

/** The form before anything was entered, or as a draft left it. */
export function beginIntake(opened?: IntakeFormState): IntakeState {
  const form = opened ?? emptyIntake();
  return { form, opened, photos: {}, errors: noErrors, phoneTaken: undefined, refusals: 0, step: 0 };
}

export type IntakeEdits = ReturnType<typeof intakeEdits>;

/** What can be done to the form. The functions stay the same, however often it is drawn. */
export function intakeEdits(container: Container, setState: Dispatch<SetStateAction<IntakeState>>) {
  function check(form: IntakeFormState): ReadonlySet<IntakeError> {
    const consentRequired = container.read(consentRequiredSetting);
    return validateIntake(form, { now: container.read(clockProvider)(), consentRequired });
  }

  function edit(change: (form: IntakeFormState) => IntakeFormState): void {
    setState((state) => {
      const categories = container.read(deviceCategoriesProvider).data ?? [];
      const form = withDefaultCategory(change(state.form), categories);
      const errors = state.errors.size > 0 ? check(form) : state.errors;
      return { ...state, form, errors, phoneTaken: undefined };
    });
  }

  function setPhotos(
    device: string,
    change: (photos: readonly IntakePhoto[]) => readonly IntakePhoto[],
  ): void {
    setState((state) => {
      const photos = change(state.photos[device] ?? []);
      return { ...state, photos: { ...state.photos, [device]: photos } };
    });
  }

  return {
    check,
    update: (changes: Partial<IntakeFormState>) => edit((form) => ({ ...form, ...changes })),

    addDevice: () =>
      // Nothing is wrong yet with a device that nobody has described.
      setState((state) => {
        const devices = [...state.form.devices, emptyDevice()];
        return { ...state, form: { ...state.form, devices } };
      }),
    changeDevice: (key: string, changes: Partial<IntakeDeviceDraft>) =>
      edit((form) => ({
        ...form,
        devices: form.devices.map((device) => (device.key === key ? { ...device, ...changes } : device)),
      })),
    removeDevice: (key: string) =>
      edit((form) => ({ ...form, devices: form.devices.filter((device) => device.key !== key) })),

    addPhoto: async (device: string) => {
      const taken = await takePhoto(container);
      if (!taken) return;
      const id = newId();
      setPhotos(device, (photos) => [...photos, { ...taken, id }]);
      // Now rather than when the repair is saved: nobody waits for it here.
      const prepared = await prepareImage(container.read(renderImageProvider), taken, 'jpeg');
      setPhotos(device, (photos) => photos.map((photo) => (photo.id === id ? { ...prepared, id } : photo)));
    },
    removePhoto: (device: string, photo: PickedFile) =>
      setPhotos(device, (photos) => photos.filter((other) => other !== photo)),

    showStep: (step: IntakeStep) => setState((state) => ({ ...state, step })),
    /** Shows why the form cannot be saved, beginning with the first step that has to be corrected. */
    refuse: (errors: ReadonlySet<IntakeError>, phoneTaken?: PhoneAlreadyUsed) =>
      setState((state) => {
        const step = Math.min(...[...errors].map(stepOfError)) as IntakeStep;
        return { ...state, errors, phoneTaken, step, refusals: state.refusals + 1 };
      }),
  };
}

/** Whether the shop takes nothing in before the customer has agreed to its terms. */
export const consentRequiredSetting = setting('cases.terms_consent_required', false);
