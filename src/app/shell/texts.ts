/*
 * Holds the shell's labels, each given in the order French, English, Arabic.
 */
import { text } from '#core/l10n/text.ts';

export { notifications } from '#core/l10n/words.ts';

export const newRepair = text('Nouvelle réparation', 'New repair', 'إصلاح جديد');
/**
 * The placeholder `{name}` must be spelled alike in all three languages.
 */
export const accountOf = text('Compte : {name}', 'Account: {name}', 'الحساب: {name}');
export const myProfile = text('Mon profil', 'My profile', 'ملفي الشخصي');
export const navigation = text('Navigation', 'Navigation', 'التنقل');
export const collapse = text('Réduire le menu', 'Collapse the menu', 'طي القائمة');
export const expand = text('Agrandir le menu', 'Expand the menu', 'توسيع القائمة');
