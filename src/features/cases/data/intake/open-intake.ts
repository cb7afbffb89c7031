import { isJsonObject } from '#core/data/json.ts';
import type { Reader } from '#core/db/database.ts';
import { isMissing } from '#core/db/row-missing.ts';
import { customers } from '#core/db/tables/customers.ts';
import type { DraftStore } from '#core/shop/draft-store.ts';
import { listTechnicians } from '#core/shop/technicians.ts';
import type { OpenedForm } from '#core/ui/form/use-draft-form.ts';
import { requireCustomer } from '#features/customers/data/index.ts';
import { emptyDevice, emptyIntake, type IntakeFormState, MOST_DEVICES } from './intake-form-state.ts';

/** An earlier repair whose customer and devices fill the new form. */
export interface CaseDuplicateSeed {
  readonly customerId: string;
  readonly devices: readonly DeviceSeed[];
}

/** Reads the seed that a page was opened with. Undefined if there is none. */
export function asDuplicateSeed(extra: unknown): CaseDuplicateSeed | undefined {
  return isJsonObject(extra) && 'customerId' in extra && 'devices' in extra
    ? (extra as unknown as CaseDuplicateSeed)
    : undefined;
}

interface DeviceSeed {
  readonly categoryId: string | null;
  readonly brand: string | null;
  readonly model: string | null;
  readonly serial: string | null;
  readonly color: string | null;
}

export interface IntakeBeginning {
  readonly customerId?: string | undefined;
  readonly seed?: CaseDuplicateSeed | undefined;
  readonly pageId?: string | undefined;
}

/**
 * The form with which the page opens. It continues the saved draft, unless the page has just been opened for another customer
 * or as a copy of a repair.
 */
export async function openIntake(
  { read, tenantId, drafts }: { read: Reader; tenantId: string; drafts: DraftStore<IntakeFormState> },
  { customerId, seed, pageId }: IntakeBeginning,
): Promise<OpenedForm<IntakeFormState>> {
  const draft = seed ? undefined : await drafts.load();
  const isReload = pageId !== undefined && draft?.pageId === pageId;
  const isRestored = draft !== undefined && (!customerId || draft.customerId === customerId || isReload);
  const begun = isRestored
    ? await withoutFormerTechnician(read, tenantId, draft)
    : withDuplicateSeed(emptyIntake(), seed);
  const form = { ...begun, pageId };
  const chosen = isRestored ? form.customerId : (seed?.customerId ?? customerId);
  return { form: chosen ? await withCustomer(read, tenantId, form, chosen) : form, isRestored };
}

function withDuplicateSeed(form: IntakeFormState, seed: CaseDuplicateSeed | undefined): IntakeFormState {
  if (!seed || seed.devices.length === 0) return form;
  const devices = seed.devices.slice(0, MOST_DEVICES).map(({ categoryId, brand, model, serial, color }) => ({
    ...emptyDevice(),
    categoryId,
    brand: brand?.trim() ?? '',
    model: model?.trim() ?? '',
    serial: serial?.trim() ?? '',
    color: color?.trim() ?? '',
  }));
  return { ...form, devices };
}

/** The form could not show a technician who has left the shop since the draft was saved. Then nobody is assigned. */
async function withoutFormerTechnician(
  read: Reader,
  tenantId: string,
  form: IntakeFormState,
): Promise<IntakeFormState> {
  const technicians = await listTechnicians(read, { tenantId });
  return technicians.some(({ id }) => id === form.technicianId) ? form : { ...form, technicianId: null };
}

/** Reads the customer anew: a colleague may have changed or deleted them since the draft was saved. */
async function withCustomer(
  read: Reader,
  tenantId: string,
  form: IntakeFormState,
  customerId: string,
): Promise<IntakeFormState> {
  try {
    const { name, primaryPhone, isBlacklisted } = await requireCustomer(read, tenantId, customerId);
    return { ...form, customerId, name, phone: primaryPhone ?? form.phone, blacklisted: isBlacklisted };
  } catch (error) {
    if (isMissing(error, customers)) return { ...form, customerId: null };
    throw error;
  }
}
