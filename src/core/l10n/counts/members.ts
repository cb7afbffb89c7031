/*
 * Words a number of members in French, English and Arabic, either alone or as the reach of
 * something that applies to them.
 */
import { plural } from '../plural.ts';

/**
 * Zero is a phrase of its own, "No members" and not "0 members".
 */
export const memberCount = plural(
  { zero: 'Aucun membre', one: '{count} membre', other: '{count} membres' },
  { zero: 'No members', one: '{count} member', other: '{count} members' },
  {
    zero: 'لا أعضاء',
    one: 'عضو واحد',
    two: 'عضوان',
    few: '{count} أعضاء',
    many: '{count} عضوًا',
    other: '{count} عضو',
  },
);

/**
 * At zero the sentence itself changes, as "Applies to no members" would read badly.
 */
export const appliesToMembers = plural(
  {
    zero: 'Aucun membre concerné',
    one: "S'applique à {count} membre",
    other: "S'applique à {count} membres",
  },
  { zero: 'No members affected', one: 'Applies to {count} member', other: 'Applies to {count} members' },
  {
    zero: 'لا يشمل أي عضو',
    one: 'يشمل عضوًا واحدًا',
    two: 'يشمل عضوين',
    few: 'يشمل {count} أعضاء',
    many: 'يشمل {count} عضوًا',
    other: 'يشمل {count} عضو',
  },
);
