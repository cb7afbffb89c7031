import { setting } from '#core/shop/tenant-settings.ts';

// What the shop asks of its staff before a repair goes on.

/** The customer must have been reached before their answer counts, or a device is called ready. */
export const contactRequiredSetting = setting('cases.require_contact_before_decision', true);
export const idCheckRequiredSetting = setting('cases.require_id_check_on_handover', false);
export const signatureRequiredSetting = setting('cases.require_handover_signature', false);
/** The work on what comes back under warranty usually costs nothing. */
export const warrantyLaborFreeSetting = setting('cases.warranty_labor_free', true);
