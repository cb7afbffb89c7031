/*
 * Holds the French, English and Arabic wording of the member list's search field and of its empty
 * state.
 */
import { text } from '#core/l10n/text.ts';

export const searchHint = text('Rechercher un membre…', 'Search members…', 'ابحث عن عضو…');
export const noMembers = text('Aucun membre pour le moment', 'No team members yet', 'لا يوجد أعضاء بعد');
export const noMembersHint = text(
  'Invitez votre premier collaborateur par SMS ou WhatsApp.',
  'Invite your first colleague by SMS or WhatsApp.',
  'ادعُ أول عضو في فريقك عبر SMS أو WhatsApp.',
);
