import { setting } from '#core/shop/tenant-settings.ts';

// What a shop requires from its staff before a repair can move on.

/** The customer must have been reached before their answer is saved or a device becomes ready for pickup. */
export const contactRequiredSetting = setting('cases.require_contact_before_decision', true);
export const idCheckRequiredSetting = setting('cases.require_id_check_on_handover', false);
export const signatureRequiredSetting = setting('cases.require_handover_signature', false);
/** The default for repairs that come back under warranty. Members can decide otherwise. */
export const warrantyLaborFreeSetting = setting('cases.warranty_labor_free', true);
