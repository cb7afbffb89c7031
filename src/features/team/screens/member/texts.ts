/*
 * Holds the wording of the member page and its two tabs, each text in the order French, English,
 * Arabic. A name in braces is a placeholder that the caller fills under the same key, so renaming
 * one means changing all three languages and the call in MemberDevices.
 */
import { text } from '#core/l10n/text.ts';

export const profile = text('Profil', 'Profile', 'الملف الشخصي');
export const memberNotLoaded = text(
  'Impossible de charger ce membre.',
  'Could not load this member.',
  'تعذّر تحميل هذا العضو.',
);
export const invitedOn = text('Invité le', 'Invited on', 'تاريخ الدعوة');
export const memberSince = text('Membre depuis', 'Member since', 'عضو منذ');

// The member's devices.
export const devicesNotLoaded = text(
  'Impossible de charger les appareils.',
  'Could not load the devices.',
  'تعذّر تحميل الأجهزة.',
);
export const noDevice = text(
  'Aucun appareil enregistré pour ce membre.',
  'No device registered for this member.',
  'لا توجد أجهزة مسجّلة لهذا العضو.',
);
export const accessRevoked = text('Accès révoqué', 'Access revoked', 'تم سحب الوصول');
export const code = text('Code {code}', 'Code {code}', 'الرمز {code}');
export const version = text('Version {version}', 'Version {version}', 'الإصدار {version}');
export const lastSync = text('Dernière synchro : {time}', 'Last sync: {time}', 'آخر مزامنة: {time}');
/**
 * Takes the place of lastSync for a device whose lastSyncAt is undefined.
 */
export const neverSynced = text('Jamais synchronisé', 'Never synced', 'لم تتم المزامنة أبدًا');
