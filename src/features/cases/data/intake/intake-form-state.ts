import type { CasePriority } from '#core/codes/cases.ts';
import type { SecretType } from '#core/codes/devices.ts';
import type { PaymentMethod } from '#core/codes/payments.ts';
import { newId } from '#core/data/new-id.ts';
import type { TakenPhoto } from '#core/files/images/taken-photo.ts';
import type { FunctionalChecks } from '../device/functional-checks.ts';

/** Everything that was entered in the form for a new repair. Texts stand as they were typed. */
export interface IntakeFormState {
  /** The id of the future repair. Saving the form twice still makes one repair. */
  readonly id: string;
  /** The page on which it is typed. Reloaded, that goes on with it, whoever it was opened for. */
  readonly pageId?: string | undefined;
  /** Null while a new customer is typed. */
  readonly customerId: string | null;
  readonly phone: string;
  readonly name: string;
  readonly secondPhone: string;
  /** What was typed as numbers before the customer was found: perhaps new ones of theirs. */
  readonly typedPhones: readonly string[];
  readonly blacklisted: boolean;
  /** A member has confirmed that they take the repair in although the customer is blacklisted. */
  readonly blacklistAcknowledged: boolean;
  readonly devices: readonly IntakeDeviceDraft[];
  readonly estimatedPrice: string;
  readonly deposit: string;
  readonly depositMethod: PaymentMethod;
  readonly promisedAt: number | null;
  readonly technicianId: string | null;
  readonly priority: CasePriority;
  readonly notes: string;
  readonly consent: boolean;
}

export interface IntakeDeviceDraft {
  /** Identifies the device within the form, even when others are removed. */
  readonly id: string;
  readonly categoryId: string | null;
  readonly brand: string;
  readonly model: string;
  readonly color: string;
  readonly serial: string;
  readonly problemIds: readonly string[];
  readonly problemLabels: readonly string[];
  readonly problemText: string;
  readonly accessories: readonly string[];
  readonly condition: readonly string[];
  readonly conditionNote: string;
  readonly checks: FunctionalChecks;
  readonly secretType: SecretType | null;
  readonly secretValue: string;
  readonly photos: readonly TakenPhoto[];
}

export const MOST_DEVICES = 20;

export function emptyIntake(): IntakeFormState {
  return {
    id: newId(),
    customerId: null,
    phone: '',
    name: '',
    secondPhone: '',
    typedPhones: [],
    blacklisted: false,
    blacklistAcknowledged: false,
    devices: [emptyDevice()],
    estimatedPrice: '',
    deposit: '',
    depositMethod: 'cash',
    promisedAt: null,
    technicianId: null,
    priority: 'normal',
    notes: '',
    consent: false,
  };
}

export function emptyDevice(): IntakeDeviceDraft {
  return {
    id: newId(),
    categoryId: null,
    brand: '',
    model: '',
    color: '',
    serial: '',
    problemIds: [],
    problemLabels: [],
    problemText: '',
    accessories: [],
    condition: [],
    conditionNote: '',
    checks: {},
    secretType: null,
    secretValue: '',
    photos: [],
  };
}

/** Whether the form holds nothing that would be worth keeping as a draft. */
export function isBlankIntake(form: IntakeFormState): boolean {
  const { customerId, phone, name, devices, estimatedPrice, deposit } = form;
  return !customerId && !(phone + name + estimatedPrice + deposit) && devices.every(isBlankDevice);
}

function isBlankDevice(device: IntakeDeviceDraft): boolean {
  const { brand, model, serial, problemLabels, problemText, secretValue, photos } = device;
  return (
    !(brand + model + serial + problemText + secretValue) && problemLabels.length === 0 && photos.length === 0
  );
}

/** All faults of a device in one text: the picked ones, then what was typed. */
export function problemSummary({
  problemLabels,
  problemText,
}: Pick<IntakeDeviceDraft, 'problemLabels' | 'problemText'>): string {
  return [...problemLabels, problemText.trim()].filter(Boolean).join(', ');
}
