/*
 * Holds the wording about team members, their invitations and their access, in French, English and
 * Arabic, in that order. General words are exported again from the core texts, so screens can take
 * everything from one module and a shared word is still translated in one place. The roles page
 * also uses it, for its title and for its offline message.
 */
import { text } from '#core/l10n/text.ts';

export { allFeminine as allBranches } from '#core/l10n/messages.ts';
export { branch, chooseAnOption, devices, name, phone, status } from '#core/l10n/words.ts';

export const users = text('Utilisateurs', 'Users', 'المستخدمون');
/**
 * The title of the roles page in both of its forms, while loading or failed and once the roles are
 * shown, so the heading does not change in between.
 */
export const rolesAndPermissions = text('Rôles et permissions', 'Roles & permissions', 'الأدوار والصلاحيات');
export const role = text('Rôle', 'Role', 'الدور');
export const branches = text('Succursales', 'Branches', 'الفروع');
/** Used without the label "branches", so it has to say what "all" means. */
export const inAllBranches = text('Toutes les succursales', 'All branches', 'كل الفروع');
export const lastActivity = text('Dernière activité', 'Last activity', 'آخر نشاط');
export const never = text('Jamais', 'Never', 'أبدًا');

export const needsServer = text(
  "L'équipe, les invitations et les modifications passent par le serveur. Reconnectez-vous à internet puis réessayez.",
  'Team members, invitations and changes go through the server. Reconnect to the internet, then try again.',
  'يمر الفريق والدعوات والتعديلات عبر الخادم. أعد الاتصال بالإنترنت ثم أعد المحاولة.',
);

// Pending invitations.
export const invitationExpired = text('Invitation expirée', 'Invitation expired', 'انتهت صلاحية الدعوة');
/**
 * No version has a preposition before the date, so the inserted wording must read well straight
 * after the verb, in French with its own “le”.
 */
export const invitationExpires = text(
  'Invitation : expire {date}',
  'Invitation expires {date}',
  'الدعوة: تنتهي {date}',
);

// Actions on a member.
export const inviteMember = text('Inviter un membre', 'Invite a member', 'دعوة عضو');
export const resendInvitation = text("Renvoyer l'invitation", 'Resend invitation', 'إعادة إرسال الدعوة');
export const cancelInvitation = text("Annuler l'invitation", 'Cancel invitation', 'إلغاء الدعوة');
/**
 * Says what stays, because a bare “Cancel” would be ambiguous next to `cancelInvitation`.
 */
export const keepInvitation = text("Garder l'invitation", 'Keep invitation', 'الإبقاء على الدعوة');
/**
 * States the consequence of a cancellation for the person invited: the link they already have
 * becomes useless.
 */
export const linkStopsWorking = text(
  'Le lien envoyé à {name} ne fonctionnera plus.',
  'The link sent to {name} stops working.',
  'سيتوقف الرابط المرسل إلى {name} عن العمل.',
);
export const invitationCancelled = text('Invitation annulée.', 'Invitation cancelled.', 'تم إلغاء الدعوة.');
export const invitationResent = text(
  'Nouvelle invitation envoyée à {name}.',
  'New invitation sent to {name}.',
  'تم إرسال دعوة جديدة إلى {name}.',
);
export const memberSaved = text('Membre enregistré.', 'Member saved.', 'تم حفظ العضو.');
export const teamNotLoaded = text(
  "Impossible de charger l'équipe.",
  'Could not load the team.',
  'تعذّر تحميل الفريق.',
);

/**
 * The roles page passes this to its error view as the offline text, next to the general title
 * `rolesNotLoaded`. It is narrower than `needsServer`, which speaks of the whole team.
 */
export const rolesNeedServer = text(
  'Les rôles et permissions se modifient en ligne. Reconnectez-vous à internet puis réessayez.',
  'Roles and permissions are edited online. Reconnect to the internet, then try again.',
  'تُعدَّل الأدوار والصلاحيات عبر الإنترنت. أعد الاتصال بالإنترنت ثم أعد المحاولة.',
);
