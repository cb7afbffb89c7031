/*
 * Holds the messages of an invitation, each in French, English and Arabic, in that order. The
 * names in braces are filled in later and have to be the same in all three.
 */
import { text } from '#core/l10n/text.ts';

/**
 * The 7 days are plain wording in each language, so they must be kept equal to the real period by
 * hand.
 */
export const invitation = text(
  'Bonjour {name}, {shop} vous invite à rejoindre son équipe sur Tolvanix. Ouvrez ce lien dans les 7 jours pour choisir votre mot de passe : {link}',
  'Hello {name}, {shop} invites you to join its team on Tolvanix. Open this link within 7 days to choose your password: {link}',
  'مرحبًا {name}، تدعوك {shop} للانضمام إلى فريقها على Tolvanix. افتح هذا الرابط خلال 7 أيام لاختيار كلمة المرور: {link}',
);

// Shown on the page that the invitation opens.
export const welcome = text(
  'Bienvenue {name} ! {shop} vous invite à rejoindre son équipe. Choisissez votre mot de passe (8 caractères minimum).',
  'Welcome {name}! {shop} invites you to join its team. Choose your password (at least 8 characters).',
  'أهلًا {name}! تدعوك {shop} للانضمام إلى فريقها. اختر كلمة المرور (8 أحرف على الأقل).',
);
/**
 * Names the phone number because that is what the new member signs in with.
 */
export const joined = text(
  "C'est fait. Ouvrez Tolvanix et connectez-vous avec le {phone} et votre mot de passe.",
  'All set. Open Tolvanix and sign in with {phone} and your password.',
  'تم الأمر. افتح Tolvanix وسجّل الدخول بالرقم {phone} وكلمة المرور.',
);
