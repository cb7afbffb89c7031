/*
 * Holds the wording for showing, editing, reviewing, creating and deleting roles, each entry in
 * French, English and Arabic. The position of an argument is all that tells the languages apart,
 * so that order has to be kept. Names in braces are filled in when a text is shown and must be
 * spelled the same in all three versions. Screens import the entries and pass them to the
 * translate function or to a component that takes a text.
 */
import { text } from '#core/l10n/text.ts';

export const roles = text('Rôles', 'Roles', 'الأدوار');
/**
 * The title of the error view that replaces the page's content when the catalogue fails and there
 * are no roles to show.
 */
export const rolesNotLoaded = text(
  'Impossible de charger les rôles.',
  'Could not load roles.',
  'تعذّر تحميل الأدوار.',
);
export const system = text('Système', 'System', 'نظامي');
export const custom = text('Personnalisé', 'Custom', 'مخصّص');

// Texts about one role.
export const ownerLocked = text(
  'Le rôle Propriétaire a toujours toutes les permissions et ne peut pas être modifié.',
  'The Owner role always has every permission and cannot be changed.',
  'دور المالك يملك كل الصلاحيات دائمًا ولا يمكن تعديله.',
);
/**
 * Names the missing permission, so that a member who can only look knows what to ask for.
 */
export const readOnly = text(
  'Lecture seule : il faut la permission « Rôles et permissions » pour modifier un rôle.',
  'Read only: editing a role needs the “Roles and permissions” permission.',
  'قراءة فقط: تحتاج إلى صلاحية «الأدوار والصلاحيات» لتعديل دور.',
);
export const sensitive = text('Permission sensible', 'Sensitive permission', 'صلاحية حساسة');
/**
 * None of the versions has a percent sign, so the inserted value must bring its own, as in
 * “Maximum discount: 15%”.
 */
export const maxDiscount = text(
  'Remise maximale : {percent}',
  'Maximum discount: {percent}',
  'أقصى تخفيض: {percent}',
);
export const allowedStatuses = text('Statuts autorisés', 'Allowed statuses', 'الحالات المسموح بها');
/**
 * Explains `allowedStatuses`: the list limits the status a repair is moved to, not the one it is
 * moved from.
 */
export const allowedStatusesHelp = text(
  'Statuts vers lesquels ce rôle peut déplacer une réparation.',
  'Statuses this role can move a repair to.',
  'الحالات التي يمكن لهذا الدور نقل الإصلاح إليها.',
);
/**
 * Used in two places that must agree: the question asked before another role is opened or created,
 * and the save bar's warning about lost changes.
 */
export const changesWillBeLost = text(
  'Vos modifications sur ce rôle seront perdues.',
  'Your changes to this role will be lost.',
  'ستُفقد تعديلاتك على هذا الدور.',
);

// Texts for reviewing changes.
export const reviewChanges = text('Vérifier les modifications', 'Review changes', 'مراجعة التعديلات');
export const permissionsAdded = text('Permissions ajoutées', 'Permissions added', 'الصلاحيات المضافة');
export const permissionsRemoved = text('Permissions retirées', 'Permissions removed', 'الصلاحيات المحذوفة');
export const limitsChanged = text('Limites modifiées', 'Limits changed', 'الحدود المعدّلة');
export const roleSaved = text('Rôle enregistré.', 'Role saved.', 'تم حفظ الدور.');
/**
 * Gives no cause, so it fits whatever made the saving fail.
 */
export const notSaved = text(
  'Enregistrement impossible. Réessayez.',
  'Could not save. Try again.',
  'تعذّر الحفظ. أعد المحاولة.',
);

// Texts for creating and deleting roles.
export const newRole = text('Nouveau rôle', 'New role', 'دور جديد');
export const create = text('Créer', 'Create', 'إنشاء');
export const roleName = text('Nom du rôle', 'Role name', 'اسم الدور');
/**
 * The role's name ends the sentence in all three languages and is inserted without quotation
 * marks.
 */
export const copiesRole = text(
  'Copie des permissions de {role}',
  'Copies the permissions of {role}',
  'نسخ صلاحيات {role}',
);
export const resetToDefault = text('Rétablir par défaut', 'Reset to default', 'استعادة الإعدادات الافتراضية');
/**
 * Lists all that a reset replaces: permissions, maximum discount and allowed statuses. Keep the
 * list complete if a reset comes to cover more.
 */
export const resetExplained = text(
  'Les permissions, la remise maximale et les statuts autorisés par défaut de ce rôle seront rétablis.',
  "This role's default permissions, maximum discount and allowed statuses will be restored.",
  'ستُستعاد الصلاحيات والحد الأقصى للخصم والحالات المسموح بها الافتراضية لهذا الدور.',
);
/**
 * Written in the first person, as a statement that the member agrees to, unlike the short commands
 * used for buttons such as `create`.
 */
export const confirmDeletion = text(
  'Je confirme la suppression de ce rôle',
  'I confirm deleting this role',
  'أؤكد حذف هذا الدور',
);
export const moveMembersTo = text('Déplacer les membres vers', 'Move members to', 'نقل الأعضاء إلى');
export const roleDeleted = text('Rôle supprimé.', 'Role deleted.', 'تم حذف الدور.');
