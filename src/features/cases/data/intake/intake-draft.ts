/*
 * Turns the intake form into a JSON object and back, so that a member can leave an unfinished
 * intake and go on later. The draft store gets three functions: one writes the form, one reads it,
 * and one tells whether the repair already exists. Reading fills absent fields with the values of
 * an empty form, so a draft that lacks a field can still be opened. The code that unlocks a device
 * is left out on purpose and has to be typed again.
 */
import { secretTypes } from '#core/codes/devices.ts';
import { paymentMethods } from '#core/codes/payments.ts';
import type { JsonObject } from '#core/data/json.ts';
import { asObject, optional } from '#core/data/json-fields.ts';
import { newId } from '#core/data/new-id.ts';
import type { Reader } from '#core/db/database.ts';
import { countRows } from '#core/db/read-rows.ts';
import { sql } from '#core/db/sql.ts';
import { cases } from '#core/db/tables/cases.ts';
import { photosIn } from '#core/files/images/taken-photo.ts';
import { memberDraftStore } from '#core/shop/member-draft-store.ts';
import { functionalChecksIn } from '../device/functional-checks.ts';
import {
  emptyDevice,
  emptyIntake,
  type IntakeDeviceDraft,
  type IntakeFormState,
} from './intake-form-state.ts';

/** How an unfinished intake is written down and read again. */
export const intakeDraft = { encode: encodeForm, decode: decodeForm, isSaved };

export const intakeDraftStoreProvider = memberDraftStore('cases.intake_draft', intakeDraft);

/**
 * The id of the form becomes the id of the repair. A row with this id therefore means that the
 * intake was saved and the draft has served its purpose.
 */
async function isSaved(read: Reader, { id }: IntakeFormState): Promise<boolean> {
  return (await countRows(read, sql`${cases} WHERE id = ${id}`)) > 0;
}

/**
 * These keys are the stored format. A key renamed here must change in `decodeForm` too, and drafts
 * already stored under the old key would read as if the field were empty. Amounts stay the text
 * that was typed, even if it is not a valid number yet.
 */
function encodeForm(form: IntakeFormState) {
  return {
    id: form.id,
    page_id: form.pageId,
    customer_id: form.customerId,
    phone: form.phone,
    name: form.name,
    second_phone: form.secondPhone,
    typed_phones: form.typedPhones,
    blacklisted: form.blacklisted,
    blacklist_ack: form.blacklistAcknowledged,
    items: form.devices.map(encodeDevice),
    estimated_price: form.estimatedPrice,
    deposit: form.deposit,
    deposit_method: form.depositMethod,
    promised_at: form.promisedAt,
    technician_id: form.technicianId,
    priority: form.priority,
    notes: form.notes,
    consent: form.consent,
  };
}

/**
 * The id of the device is not written: it matters only within an open form, and decoding gives a
 * new one.
 */
function encodeDevice(device: IntakeDeviceDraft) {
  return {
    category_id: device.categoryId,
    brand: device.brand,
    model: device.model,
    color: device.color,
    serial: device.serial,
    problem_ids: device.problemIds,
    problem_labels: device.problemLabels,
    problem_text: device.problemText,
    accessories: device.accessories,
    condition: device.condition,
    condition_note: device.conditionNote,
    ...(Object.keys(device.checks).length > 0 && { checks: device.checks }),
    // Only the type of the code is kept, never the code. Whoever continues the draft sees that it has to be typed
    // again.
    ...(device.secretType && { secret_type: device.secretType }),
    photos: device.photos,
  };
}

/**
 * `||` also replaces an empty text: an empty `id` gets a new one, an empty customer or technician
 * becomes null. A draft without devices gets one blank device, so the form has something to show.
 * Any priority other than `urgent` reads as `normal`.
 */
function decodeForm(stored: JsonObject): IntakeFormState {
  const text = (field: string) => optional(stored, field, 'text') ?? '';
  const flag = (field: string) => optional(stored, field, 'flag') ?? false;
  const devices = (optional(stored, 'items', 'list') ?? []).map((item) => decodeDevice(asObject(item)));
  return {
    id: text('id') || newId(),
    pageId: optional(stored, 'page_id', 'text'),
    customerId: text('customer_id') || null,
    phone: text('phone'),
    name: text('name'),
    secondPhone: text('second_phone'),
    typedPhones: (optional(stored, 'typed_phones', 'list') ?? []).map(String),
    blacklisted: flag('blacklisted'),
    blacklistAcknowledged: flag('blacklist_ack'),
    devices: devices.length > 0 ? devices : emptyIntake().devices,
    estimatedPrice: text('estimated_price'),
    deposit: text('deposit'),
    depositMethod: paymentMethods.read(text('deposit_method')) ?? 'cash',
    promisedAt: instantOf(stored.promised_at),
    technicianId: text('technician_id') || null,
    priority: stored.priority === 'urgent' ? 'urgent' : 'normal',
    notes: text('notes'),
    consent: flag('consent'),
  };
}

/** Null for a number that is no valid date. */
function instantOf(stored: unknown): number | null {
  // `new Date` is invalid for NaN and for numbers beyond 8.64e15 milliseconds either way.
  // Fractions are cut to whole milliseconds: 1500.7 becomes 1500.
  return typeof stored === 'number' && !Number.isNaN(new Date(stored).getTime()) ? Math.floor(stored) : null;
}

/**
 * Starts from an empty device, which supplies the new `id` and the empty `secretValue`. A known
 * `secretType` without a value is thus the sign that the code is still to be typed.
 */
function decodeDevice(stored: JsonObject): IntakeDeviceDraft {
  const text = (field: string) => optional(stored, field, 'text') ?? '';
  // A field that is no list reads as an empty one; entries of other types become text, such as 7
  // to `7`.
  const texts = (field: string) => (Array.isArray(stored[field]) ? stored[field].map(String) : []);
  return {
    ...emptyDevice(),
    categoryId: text('category_id') || null,
    brand: text('brand'),
    model: text('model'),
    color: text('color'),
    serial: text('serial'),
    problemIds: texts('problem_ids'),
    problemLabels: texts('problem_labels'),
    problemText: text('problem_text'),
    accessories: texts('accessories'),
    condition: texts('condition'),
    conditionNote: text('condition_note'),
    checks: functionalChecksIn(stored.checks) ?? {},
    secretType: secretTypes.has(stored.secret_type) ? stored.secret_type : null,
    photos: photosIn(stored.photos),
  };
}
