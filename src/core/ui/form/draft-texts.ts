/*
 * Holds the words shown around a form's draft, in French, English and Arabic, in that order.
 * `confirmDiscard` combines three of them into one dialog: the question as title, the loss as
 * message and the discard label on the button.
 */
import { text } from '#core/l10n/text.ts';

/** Shown when a form opens with its draft. */
export const draftRestored = text('Brouillon restauré', 'Draft restored', 'تمت استعادة المسودة');
/** Shown instead if something was typed that may be kept nowhere. */
export const secretsNotKept = text(
  'Les codes et mots de passe sont à saisir de nouveau.',
  'Codes and passwords have to be typed again.',
  'يجب إدخال الرموز وكلمات المرور من جديد.',
);
/**
 * The placeholder must keep the same name in each language, since it is filled in by name.
 */
export const draftElsewhere = text(
  'Un brouillon vous attend dans la succursale {branch}.',
  'A draft waits for you in the branch {branch}.',
  'تنتظرك مسودة في الفرع {branch}.',
);
/**
 * "There" only makes sense beside `draftElsewhere`, which names the branch.
 */
export const continueThere = text('Y continuer', 'Continue there', 'المتابعة هناك');
export const draftSaved = text('Brouillon enregistré', 'Draft saved', 'تم حفظ المسودة');
export const discardDraft = text('Effacer le brouillon', 'Discard draft', 'مسح المسودة');
export const discardQuestion = text('Effacer le brouillon ?', 'Discard the draft?', 'مسح المسودة؟');
export const allWillBeLost = text(
  'Tout ce qui a été saisi sera perdu.',
  'Everything entered will be lost.',
  'سيضيع كل ما تم إدخاله.',
);
